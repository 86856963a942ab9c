import type { ReactNode } from 'react';
import { ActivityCard } from '../../chat/ActivityCard';
import type { MessageKind } from '../../chat/MessageKind';
import { useNamesInText } from '../../chat/useNames';
import type { Tier } from '../../records/enumerations';
import type { AnyMessage } from '../../registry/contracts/Conversation';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { boxOf } from '../../ui/pictures/mysteryBox';
import { type PictureName, picture } from '../../ui/pictures/picture';
import type { NameOf } from './groupChatTexts';
import styles from './groupNews.module.css';

interface PrizeNews<Message> {
  readonly playersOf?: (message: Message) => readonly string[];
  readonly media: (message: Message) => ReactNode;
  readonly text: (message: Message, nameOf: NameOf, playerId: string) => string;
  readonly below?: (message: Message, playerId: string) => ReactNode;
  readonly icon?: PictureName;
}

/** An update about canvases, quests or races. Players can't like it or reply. */
export function groupPrizeNews<Message extends AnyMessage>({
  playersOf,
  media,
  text,
  below,
  icon,
}: PrizeNews<Message>): MessageKind<Message> {
  return {
    tab: 'updates',
    height: () => 161,
    // biome-ignore lint/correctness/noComponentHookFactories: made once for each kind, while the module loads
    View: ({ item }) => {
      const { message } = item;
      const { playerId } = service(OwnPlayer);
      const nameOf = useNamesInText(playersOf?.(message) ?? []);
      return (
        <ActivityCard item={item} media={media(message)}>
          {icon && <img className={styles.badge} src={picture(icon)} alt="" />}
          <span>{text(message, nameOf, playerId)}</span>
          {below?.(message, playerId)}
        </ActivityCard>
      );
    },
  };
}

/** A picture of a canvas with a number on it. */
export const NumberedCanvas = ({ number }: { readonly number: number }) => (
  <span
    className={styles.canvas}
    style={{ backgroundImage: `url("${picture('groups/chat_new_canvas_img')}")` }}
  >
    {number}
  </span>
);

interface QuestBoxProps {
  readonly tier: Tier;
  readonly mark?: 'reached' | 'missed';
}

export const QuestBox = ({ tier, mark }: QuestBoxProps) => (
  <Ground image="chat_card_quest_bg">
    <img className={styles.prize} src={picture(boxOf(tier))} alt="" />
    {mark === 'reached' && (
      <span className={styles.tick}>
        <img src={picture('groups/group_add_tick_icn')} alt="Reached" />
      </span>
    )}
    {mark === 'missed' && (
      <img className={styles.missed} src={picture('groups/chat_noguess_img')} alt="Not reached" />
    )}
  </Ground>
);

export const RaceCup = () => (
  <Ground image="chat_card_race_bg">
    <img className={styles.prize} src={picture('groups/trophy_gold')} alt="" />
  </Ground>
);

interface GroundProps {
  readonly image?: PictureName;
  readonly children: ReactNode;
}

export const Ground = ({ image, children }: GroundProps) => (
  <span className={styles.ground} style={image && { backgroundImage: `url("${picture(image)}")` }}>
    {children}
  </span>
);
