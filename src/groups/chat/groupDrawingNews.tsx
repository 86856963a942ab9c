import type { ReactNode } from 'react';
import { ActivityCard } from '../../chat/ActivityCard';
import { CardButton } from '../../chat/CardButton';
import { useChat } from '../../chat/currentChat';
import type { MessageKind } from '../../chat/MessageKind';
import { useNamesInText } from '../../chat/useNames';
import { isUp } from '../../data/groups/canvasRules';
import type { GroupChatMessage } from '../../records/groups/GroupChatMessage';
import { showDrawing } from '../../sharing/showDrawing';
import { DrawingThumb } from '../../ui/pictures/DrawingThumb';
import { type PictureName, picture } from '../../ui/pictures/picture';
import { useCanvases } from '../membership/useCanvases';
import { useGroupOfChat } from './GroupOfChat';
import { likesText, type NameOf } from './groupChatTexts';
import styles from './groupNews.module.css';
import { openGroupGuess } from './openGroupGuess';

type AboutDrawing = Extract<GroupChatMessage, { readonly drawingKey: string }>;

interface DrawingNews<Message> {
  /** Returns the player who did this, by default the artist. */
  readonly actorOf?: (message: Message) => string;
  readonly text: (message: Message, nameOf: NameOf, playerId: string) => string;
  readonly badgeOf?: (message: Message) => PictureName | undefined;
  readonly pointsOf?: (message: Message) => number;
  /** Always blurs the drawing, since players may still have to guess it. */
  readonly isHidden?: boolean;
}

/** An update about one of the group's drawings. Players can like it and reply. */
export function groupDrawingNews<Message extends AboutDrawing>({
  actorOf = ({ senderId }) => senderId,
  text,
  badgeOf,
  pointsOf,
  isHidden = false,
}: DrawingNews<Message>): MessageKind<Message> {
  return {
    tab: 'updates',
    height: () => 202,
    quote: ({ type, senderId, drawingKey }) => ({
      senderId,
      drawingKey,
      text: 'Drawing',
      isSecret: isHidden || type === 'drawingSent',
    }),
    // biome-ignore lint/correctness/noComponentHookFactories: made once for each kind, while the module loads
    View: ({ item }) => {
      const { message } = item;
      const { chat, colorOf } = useChat();
      const { playerId } = chat.options;
      const actor = actorOf(message);
      const nameOf = useNamesInText([message.senderId, actor]);
      const guess = useOpenGuess(message, playerId);
      const badge = badgeOf?.(message);
      const isBlurred = isHidden || guess !== undefined;
      return (
        <ActivityCard
          item={item}
          name={nameOf(actor)}
          color={colorOf(actor)}
          media={<DrawingThumb drawingKey={message.drawingKey} isSecret={isBlurred} />}
          onMediaTap={isBlurred ? undefined : () => showDrawing(message.drawingKey)}
          likeText={likesText(message.likeChats, playerId)}
        >
          {badge && <img className={styles.badge} src={picture(badge)} alt="" />}
          {pointsOf && <Points count={pointsOf(message)} />}
          <span>{text(message, nameOf, playerId)}</span>
          {guess && <CardButton label="GUESS" onTap={guess} />}
          {message.type === 'drawingSent' && message.senderId === playerId && (
            <CardButton label="SHARE" onTap={() => showDrawing(message.drawingKey)} />
          )}
        </ActivityCard>
      );
    },
  };
}

/** Returns a function that opens the drawing to guess it, or undefined if the player can't guess it now. */
function useOpenGuess(message: AboutDrawing, playerId: string): (() => unknown) | undefined {
  const group = useGroupOfChat();
  const { drawingKey } = message;
  const slots = useCanvases(group.id);
  const isOthers = message.type === 'drawingSent' && message.senderId !== playerId;
  if (!isOthers || !slots.some((slot) => isUp(slot, drawingKey))) return undefined;
  return () => openGroupGuess(group, drawingKey);
}

const Points = ({ count }: { readonly count: number }): ReactNode => (
  <span className={styles.points}>
    <img src={picture('groups/group_points_icn')} alt="Points" />
    {count}
  </span>
);
