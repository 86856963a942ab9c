import { type CSSProperties, type ReactNode, useEffect, useState } from 'react';
import { playerDisplayName } from '../../records/PlayerRecord';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { Players } from '../../registry/contracts/Players';
import { service } from '../../registry/services';
import { SoundButton } from '../buttons/SoundButton';
import { picture } from '../pictures/picture';
import styles from './ReplyPreview.module.css';

interface ReplyPreviewProps {
  /** The chat colour of who wrote the quoted message. */
  readonly color: string;
  readonly senderId: string;
  readonly text: string;
  /** Above the input: gives up the reply. */
  readonly onClose?: () => void;
  /** Design pixels. */
  readonly maxHeight?: number;
  /** A small picture of the quoted drawing. */
  readonly drawing?: ReactNode;
}

/** The message that is being answered: who wrote it and how it begins. */
export function ReplyPreview({ color, senderId, text, onClose, maxHeight = 50, drawing }: ReplyPreviewProps) {
  const sender = useSenderName(senderId);
  const style = { '--sender': color, maxHeight: `calc(${maxHeight} * var(--u))` } as CSSProperties;
  return (
    <div className={styles.preview} style={style}>
      <div className={styles.words}>
        <b>{sender}</b>
        <span>{text}</span>
      </div>
      {drawing && <div className={styles.drawing}>{drawing}</div>}
      {onClose && (
        <SoundButton label="Cancel reply" className={styles.close} onTap={onClose}>
          <img src={picture('btn_popup_close')} alt="" />
        </SoundButton>
      )}
    </div>
  );
}

/** "You" at once for one's own messages; others are empty until their record is there. */
export function useSenderName(senderId: string): string {
  const players = service(Players);
  const [found, setFound] = useState({ senderId: '', name: '' });
  const own = senderId === service(OwnPlayer).playerId;
  useEffect(() => {
    if (own) return;
    let here = true;
    players.fetchPlayer(senderId).then(
      (player) => here && setFound({ senderId, name: playerDisplayName(player) }),
      () => {},
    );
    return () => {
      here = false;
    };
  }, [players, senderId, own]);
  if (own) return 'You';
  return found.senderId === senderId ? found.name : '';
}
