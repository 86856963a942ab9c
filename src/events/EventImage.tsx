import { type ImgHTMLAttributes, useState } from 'react';
import { type PictureName, picture } from '../ui/pictures/picture';

interface EventImageProps extends ImgHTMLAttributes<HTMLImageElement> {
  /** As the event names it. */
  readonly name: string;
  /** For events that are newer than this version's pictures. */
  readonly fallback: PictureName;
}

export const eventPicture = (name: string): string => picture(name.replace(/\.\w+$/, '') as PictureName);

export function EventImage({ name, fallback, alt = '', ...image }: EventImageProps) {
  const [isMissing, setMissing] = useState(false);
  const source = isMissing ? picture(fallback) : eventPicture(name);
  return <img {...image} alt={alt} src={source} onError={() => setMissing(true)} />;
}

/** What the event pays. */
export const TokenImage = (image: Omit<EventImageProps, 'fallback'>) => (
  <EventImage {...image} fallback="guess_rush/guess_rush_token" />
);

/** The event's name in its own lettering. */
export const EventTitle = (image: Omit<EventImageProps, 'fallback'>) => (
  <EventImage {...image} fallback="guess_rush/gues_rush_title" />
);
