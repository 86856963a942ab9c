import { type PictureName, picture } from './picture';

/** Reactions to a message or drawing with their pictures, in the order in which they are offered. */
const pictures = {
  '👍': 'reactions/thumbs_up',
  '❤️': 'reactions/red_heart',
  '👏': 'reactions/clapping_hands',
  '😂': 'reactions/tears_of_joy',
  '😡': 'reactions/pouting',
} satisfies Record<string, PictureName>;

export type Reaction = keyof typeof pictures;
export const reactions = Object.keys(pictures) as Reaction[];
export const reactionPictures: readonly PictureName[] = Object.values(pictures);

export const isReaction = (text: unknown): text is Reaction => reactions.includes(text as Reaction);
export const reactionPicture = (reaction: Reaction) => picture(pictures[reaction]);
