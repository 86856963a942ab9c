import styles from './EventPill.module.css';

/** An event in the middle of the chat, such as a new member. */
export const EventPill = ({ text }: { readonly text: string }) => <p className={styles.event}>{text}</p>;
