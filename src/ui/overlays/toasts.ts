import type { ReactNode } from 'react';
import { BehaviorSubject } from 'rxjs';

export interface ToastOptions {
  readonly background?: string;
  readonly textColor?: string;
  readonly icon?: ReactNode;
  /** Something went well. A toast without options says that something didn't. */
  readonly isDone?: boolean;
}

export interface Toast extends ToastOptions {
  readonly key: number;
  readonly message: string;
}

const fadeTime = 350;
/** How long a toast stays, fades included. */
export const toastTime = 3000 + 2 * fadeTime;
/** When it begins to sink. */
export const sinkingFrom = toastTime - fadeTime;

const waiting: Toast[] = [];
const shown = new BehaviorSubject<Toast | undefined>(undefined);
let nextKey = 1;
let timer: ReturnType<typeof setTimeout>;

export const shownToast = shown.asObservable();

/** A short message near the lower edge. One at a time: others wait for their turn, and nothing is said twice. */
export function showToast(message: string, options: ToastOptions = {}): void {
  if ([shown.value, ...waiting].some((toast) => toast?.message === message)) return;
  waiting.push({ ...options, message, key: nextKey++ });
  if (!shown.value) showNext();
}

/** Something could not be done, and nothing better can be said about it. */
export const showFailed = (): void => showToast('That did not work. Please try again.');

function showNext(): void {
  const next = waiting.shift();
  shown.next(next);
  if (next) timer = setTimeout(showNext, toastTime);
}

/** The one on screen begins to sink now; the next one follows. */
export function sinkToast(): void {
  clearTimeout(timer);
  timer = setTimeout(showNext, fadeTime);
}
