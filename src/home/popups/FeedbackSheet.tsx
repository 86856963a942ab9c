import { useState } from 'react';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { useClose } from '../../ui/overlays/useClose';
import { PromptCard } from './PromptPopup';
import styles from './PromptPopup.module.css';

/** More than anybody types on a phone. */
const longestText = 2000;

/** Takes the wishes of players who don't love the game yet. */
export function FeedbackSheet({ onSend }: { onSend: (text: string) => unknown }) {
  const close = useClose();
  const [text, setText] = useState('');
  return (
    <PromptCard
      title="Tell Us"
      colors={['#FF3091', '#742BFF']}
      head={
        <p className={styles.intro}>
          We value your opinion. Let us know how we can make your experience better
        </p>
      }
      buttons={
        <DepthButton
          label="SEND"
          height={46}
          onTap={() => {
            close();
            return onSend(text);
          }}
        />
      }
    >
      <textarea
        className={styles.words}
        value={text}
        aria-label="Your opinion"
        autoCapitalize="sentences"
        enterKeyHint="send"
        maxLength={longestText}
        onChange={({ target }) => setText(target.value)}
      />
    </PromptCard>
  );
}
