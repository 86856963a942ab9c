import type { CSSProperties } from 'react';
import { SoundButton } from '../ui/buttons/SoundButton';
import { DrawingThumb } from '../ui/pictures/DrawingThumb';
import { picture } from '../ui/pictures/picture';
import { useChat } from './currentChat';
import type { Quote } from './MessageKind';
import styles from './ReplyPreview.module.css';
import { useName } from './useNames';

interface ReplyPreviewProps {
  readonly quote: Quote;
  /** Cancels the reply. Only set above the input bar. */
  readonly onClose?: () => void;
}

/** Author and beginning of the message that is replied to. */
export function ReplyPreview({ quote, onClose }: ReplyPreviewProps) {
  const { chat, colorOf } = useChat();
  const isOwn = quote.senderId === chat.options.playerId;
  const sender = useName(quote.senderId);
  return (
    <div className={styles.preview} style={{ '--sender': colorOf(quote.senderId) } as CSSProperties}>
      <div className={styles.words}>
        <b data-one-line>{sender}</b>
        <span data-one-line data-written>
          {quote.text}
        </span>
      </div>
      {quote.drawingKey && (
        <div className={styles.drawing}>
          <DrawingThumb drawingKey={quote.drawingKey} isSecret={quote.isSecret && !isOwn} />
        </div>
      )}
      {onClose && (
        <SoundButton label="Cancel reply" className={styles.close} onTap={onClose}>
          <img src={picture('btn_popup_close')} alt="" />
        </SoundButton>
      )}
    </div>
  );
}
