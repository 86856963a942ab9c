import type { ComponentType } from 'react';
import type { AnyMessage, ChatItem, ChatTab } from '../registry/contracts/Conversation';

/** How a message looks in a reply to it. */
export interface Quote {
  readonly senderId: string;
  readonly text: string;
  readonly drawingKey?: string;
  /** True if other players may still have to guess the drawing. */
  readonly isSecret?: boolean;
}

/** How one kind of message is shown. Each chat has a table with one entry per kind. */
export interface MessageKind<Message extends AnyMessage = AnyMessage> {
  /** The tab in which it is shown. */
  readonly tab: ChatTab;
  readonly View: ComponentType<{ readonly item: ChatItem<Message> }>;
  /** Returns the approximate height in design pixels, used until the message has been rendered. */
  readonly height: (message: Message) => number;
  readonly quote?: (message: Message) => Quote;
}

/** Messages of unknown kinds, from newer versions of the game, are hidden. */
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
