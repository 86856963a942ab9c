import { type ImgHTMLAttributes, useState } from 'react';
import { type PictureName, picture } from '../ui/pictures/picture';

interface EventImageProps extends ImgHTMLAttributes<HTMLImageElement> {
  /** Name of the picture in the event's assets. */
  readonly name: string;
  /** Shown for events that are newer than this version's pictures. */
  readonly fallback: PictureName;
}

/** Returns the name of the picture that an event's assets call a file. */
export const eventPictureName = (file: string) => file.replace(/\.\w+$/, '') as PictureName;

export const eventPicture = (file: string): string => picture(eventPictureName(file));

export function EventImage({ name, fallback, alt = '', ...image }: EventImageProps) {
  const [isMissing, setMissing] = useState(false);
  const source = isMissing ? picture(fallback) : eventPicture(name);
  return <img {...image} alt={alt} src={source} onError={() => setMissing(true)} />;
}

/** The token that players collect in the event. */
export const TokenImage = (image: Omit<EventImageProps, 'fallback'>) => (
  <EventImage {...image} fallback="guess_rush/guess_rush_token" />
);

/** The event's name in its own lettering. */
export const EventTitle = (image: Omit<EventImageProps, 'fallback'>) => (
  <EventImage {...image} fallback="guess_rush/gues_rush_title" />
);
