import type { CSSProperties } from 'react';
import type { Argb } from '../../records/DrawingCommand';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { hexColor } from '../../ui/colors/ColorSwatch';
import { brushSizes } from './brushSizes';
import styles from './DrawingToolPanel.module.css';

interface BrushSizePanelProps {
  readonly tool: 'pencil' | 'eraser';
  readonly selectedLevel: number;
  /** The pen's colour. */
  readonly color: Argb;
  readonly tutorialHighlight?: boolean;
  readonly onSizeSelected: (tool: 'pencil' | 'eraser', level: number, width: number) => unknown;
}

export function BrushSizePanel({
  tool,
  selectedLevel,
  color,
  tutorialHighlight = false,
  onSizeSelected,
}: BrushSizePanelProps) {
  const name = tool === 'pencil' ? 'Pen' : 'Eraser';
  return (
    <div className={styles.sizes} data-highlight={tutorialHighlight ? '' : undefined}>
      {brushSizes.map(({ level, dot, width }) => {
        const selected = level === selectedLevel;
        const paint = tool === 'pencil' ? hexColor(color) : selected ? '#fff' : '#6668b9';
        return (
          <SoundButton
            key={level}
            label={`${name} size ${level}`}
            pressed={selected}
            instant
            className={styles.size}
            style={{ '--dot': dot, '--paint': paint } as CSSProperties}
            onTap={() => onSizeSelected(tool, level, width)}
          >
            <i className={styles.ring}>
              <i className={styles.dot} />
            </i>
          </SoundButton>
        );
      })}
    </div>
  );
}
