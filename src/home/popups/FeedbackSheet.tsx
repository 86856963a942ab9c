import { useState } from 'react';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { isKey } from '../../ui/isKey';
import { useClose } from '../../ui/overlays/useClose';
import { PromptCard } from './PromptPopup';
import styles from './PromptPopup.module.css';

/** Longer than what players type on a phone. */
const maxTextLength = 2000;

/** Asks players who don't love the game yet for their feedback. If sending fails, the text stays. */
export function FeedbackSheet({ onSend }: { onSend: (text: string) => Promise<boolean> }) {
  const close = useClose();
  const [text, setText] = useState('');
  const [isSending, setSending] = useState(false);
  const send = async () => {
    setSending(true);
    if (await onSend(text)) close();
    else setSending(false);
  };
  return (
    <PromptCard
      title="Tell Us"
      colors={['#DC1C74', '#742BFF']}
      head={
        <p className={styles.intro}>
          We value your opinion. Let us know how we can make your experience better
        </p>
      }
      buttons={
        <DepthButton
          label={isSending ? 'SENDING...' : 'SEND'}
          height={46}
          disabled={isSending}
          onTap={send}
        />
      }
    >
      <textarea
        className={styles.words}
        value={text}
        aria-label="Your opinion"
        autoCapitalize="sentences"
        enterKeyHint="send"
        maxLength={maxTextLength}
        onChange={({ target }) => setText(target.value)}
        onKeyDown={(event) => {
          if (!isKey(event, 'Enter') || event.shiftKey) return;
          event.preventDefault();
          if (!isSending) void send();
        }}
      />
    </PromptCard>
  );
}
