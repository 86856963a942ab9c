import styles from './EventPill.module.css';

/** Something that happened, in the middle of the stream. */
export const EventPill = ({ text }: { readonly text: string }) => <p className={styles.event}>{text}</p>;
