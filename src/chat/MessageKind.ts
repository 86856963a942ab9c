import type { ComponentType } from 'react';
import type { AnyMessage, ChatItem, ChatTab } from '../registry/contracts/Conversation';

/** How a message looks in the one that answers it. */
export interface Quote {
  readonly senderId: string;
  readonly text: string;
  readonly drawingKey?: string;
  /** The drawing may still have to be guessed by others than its artist. */
  readonly isSecret?: boolean;
}

/** All that a kind of message is: a chat has a table of them, one entry a kind. */
export interface MessageKind<Message extends AnyMessage = AnyMessage> {
  /** Where it stands. */
  readonly tab: ChatTab;
  readonly View: ComponentType<{ readonly item: ChatItem<Message> }>;
  /** About how high it is, in design pixels, until it has been drawn. */
  readonly height: (message: Message) => number;
  readonly quote?: (message: Message) => Quote;
}

/** What this version doesn't know is not shown. */
export type MessageKinds<Message extends AnyMessage> = {
  readonly [Type in Exclude<Message['type'], 'unknown'>]: MessageKind<
    Extract<Message, { readonly type: Type }>
  >;
};

export function kindOf<Message extends AnyMessage>(
  kinds: MessageKinds<Message>,
  message: Message,
): MessageKind<Message> | undefined {
  return (kinds as Partial<Record<string, unknown>>)[message.type] as MessageKind<Message> | undefined;
}
