import type { ReactNode } from 'react';
import { BehaviorSubject } from 'rxjs';

export interface ToastOptions {
  readonly background?: string;
  readonly textColor?: string;
  readonly icon?: ReactNode;
  /** True for a success. Toasts look like an error by default. */
  readonly isDone?: boolean;
  /** True for news that need no action and are nobody's fault. */
  readonly isNews?: boolean;
}

export interface Toast extends ToastOptions {
  readonly key: number;
  readonly message: string;
}

const fadeTime = 350;
/** Milliseconds that a toast stays, including its fades. */
const toastTime = 3000 + 2 * fadeTime;
/** Milliseconds until it starts to fade out. */
export const sinkingFrom = toastTime - fadeTime;

const waiting: Toast[] = [];
const shown = new BehaviorSubject<Toast | undefined>(undefined);
let nextKey = 1;
let timer: ReturnType<typeof setTimeout>;

export const shownToast = shown.asObservable();

/**
 * Shows a short message near the lower edge. Toasts are shown one after the other; a message that is already showing
 * or waiting isn't added again.
 */
export function showToast(message: string, options: ToastOptions = {}): void {
  if ([shown.value, ...waiting].some((toast) => toast?.message === message)) return;
  waiting.push({ ...options, message, key: nextKey++ });
  if (!shown.value) showNext();
}

/** Colours of toasts about groups and Spotlight. */
export const violetToast: ToastOptions = { background: '#5a3fc0', textColor: '#fff' };

/** For errors without a more helpful message. */
export const showFailed = (): void => showToast('That did not work. Please try again.');

function showNext(): void {
  const next = waiting.shift();
  shown.next(next);
  if (next) timer = setTimeout(showNext, toastTime);
}

/** Fades out the current toast now; then the next one follows. */
export function sinkToast(): void {
  clearTimeout(timer);
  timer = setTimeout(showNext, fadeTime);
}
