import { EventPill } from '../../chat/EventPill';
import type { MessageKind } from '../../chat/MessageKind';
import { useNamesInText } from '../../chat/useNames';
import type { Group } from '../../records/groups/Group';
import type { AnyMessage } from '../../registry/contracts/Conversation';
import { useGroupOfChat } from './GroupOfChat';
import type { NameOf } from './groupChatTexts';

interface GroupEvent<Message> {
  readonly playersOf?: (message: Message, group: Group) => readonly string[];
  readonly text: (message: Message, nameOf: NameOf, group: Group) => string;
}

/** An event of the group, shown between the messages. */
export function groupEvent<Message extends AnyMessage>({
  playersOf,
  text,
}: GroupEvent<Message>): MessageKind<Message> {
  return {
    tab: 'chat',
    height: () => 34,
    // biome-ignore lint/correctness/noComponentHookFactories: made once for each kind, while the module loads
    View: ({ item: { message } }) => {
      const group = useGroupOfChat();
      const nameOf = useNamesInText(playersOf?.(message, group) ?? []);
      return <EventPill text={text(message, nameOf, group)} />;
    },
  };
}
