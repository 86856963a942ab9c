import { useEffect, useRef } from 'react';
import { DrawingForHeader } from '../drawing/DrawingForHeader';
import { DrawingToolsBloc } from '../drawing/tools/DrawingToolsBloc';
import { DrawingWorkspace } from '../drawScreen/DrawingWorkspace';
import type { GameDrawing } from '../records/DrawingData';
import { InventoryService } from '../registry/contracts/InventoryService';
import { service } from '../registry/services';
import { useBloc } from '../state/useBloc';
import { useHolder } from '../ui/navigation/pageHooks';
import { DrawingCoach } from './DrawingCoach';
import { PracticeDrawingBloc } from './PracticeDrawingBloc';
import styles from './PracticeDrawingPage.module.css';
import { PracticePage } from './PracticePage';
import { PracticeSentLayer } from './PracticeSentLayer';

/** The normal drawing screen with hints on top. `sample` shows how to draw the word. */
export function PracticeDrawingPage({ sample }: { readonly sample: GameDrawing }) {
  const bloc = useHolder(() => new PracticeDrawingBloc(sample));
  const tools = useHolder(() => new DrawingToolsBloc(service(InventoryService).states));
  const step = useBloc(bloc);
  const state = useBloc(bloc.round);
  const board = useRef<HTMLDivElement>(null);
  const panel = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (step === 'colorPalette') tools.add({ type: 'OpenColorPalettePanelEvent' });
  }, [step, tools]);
  return (
    <PracticePage>
      <div className={styles.title}>
        <DrawingForHeader word={bloc.word.word} recipient="Pencilo" />
      </div>
      <DrawingWorkspace
        controller={bloc.round.controller}
        tools={tools}
        onEvent={(event) => bloc.add(event)}
        onSend={() => bloc.add({ type: 'SendDrawingEvent' })}
        sendDisabled={state.type !== 'start'}
        panel={panel}
        overBoard={<div ref={board} className={styles.board} />}
        animateEntrance={false}
      />
      <DrawingCoach bloc={bloc} step={step} board={board} panel={panel} />
      {state.type === 'sent' && <PracticeSentLayer drawing={state.drawing} />}
    </PracticePage>
  );
}
