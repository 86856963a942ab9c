import { type MouseEvent, type Ref, useEffect, useRef } from 'react';
import { maxMessageLength } from '../records/ChatMessage';
import { useBloc } from '../state/useBloc';
import { SoundButton } from '../ui/buttons/SoundButton';
import { picture } from '../ui/pictures/picture';
import { isBlank } from '../ui/text';
import { useUnsent } from '../ui/useUnsent';
import { useChat } from './currentChat';
import styles from './InputBar.module.css';

/** The input field for messages. A text that could not be sent returns here. */
export function InputBar({ onSent }: { readonly onSent: () => void }) {
  const { chat } = useChat();
  const replyTo = useBloc(chat, (state) => state.replyTo);
  const returned = useBloc(chat, (state) => state.returned);
  const [text, setText] = useUnsent<string>(`chat.${chat.options.id}`, '');
  const field = useRef<HTMLTextAreaElement>(null);

  useEffect(() => {
    if (replyTo) field.current?.focus({ preventScroll: true });
  }, [replyTo]);
  useEffect(() => {
    if (returned) setText((typed) => [returned.text, typed].filter(Boolean).join('\n'));
  }, [returned, setText]);

  const send = () => {
    if (isBlank(text)) return;
    setText('');
    chat.add({ type: 'SendTextEvent', text });
    onSent();
  };
  return <Bar ref={field} text={text} onChange={setText} onSend={send} />;
}

/** A disabled input bar, for chats in which the player can't write. */
export const LockedInputBar = () => <Bar text="" isLocked />;

interface BarProps {
  readonly ref?: Ref<HTMLTextAreaElement>;
  readonly text: string;
  readonly isLocked?: boolean;
  readonly onChange?: (text: string) => void;
  readonly onSend?: () => void;
}

function Bar({ ref, text, isLocked = false, onChange, onSend }: BarProps) {
  /** Leaves the keyboard open for the next message when Send is tapped. */
  const keepFocus = (event: MouseEvent) => {
    if (!(event.target as Element).matches('textarea')) event.preventDefault();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only keeps the focus where it is
    <div className={styles.bar} data-locked={isLocked || undefined} onMouseDown={keepFocus}>
      {/* A hidden copy of the text (`data-text`) gives the field its height. */}
      <div className={styles.field} data-text={`${text}\n`}>
        <textarea
          ref={ref}
          rows={1}
          value={text}
          maxLength={maxMessageLength}
          disabled={isLocked}
          placeholder="Say Something"
          aria-label="Say Something"
          autoCapitalize="sentences"
          onChange={({ currentTarget }) => onChange?.(currentTarget.value)}
        />
      </div>
      <SoundButton label="Send" className={styles.send} disabled={isLocked} onTap={onSend} instant>
        <img src={picture('chat_sent_icn')} alt="" />
      </SoundButton>
    </div>
  );
}
