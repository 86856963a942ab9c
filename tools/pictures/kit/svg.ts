import { readFileSync } from 'node:fs';

/** A part of a picture: SVG content and the rectangle of units that it fills. */
export interface Art {
  x: number;
  y: number;
  width: number;
  height: number;
  body: string;
  /** How the picture fits a frame of another shape: whole (default), stretched, or filling it. */
  fit?: 'stretch' | 'fill' | 'fill from below';
}

export const art = (width: number, height: number, body: string, fit?: Art['fit']): Art => ({
  x: 0,
  y: 0,
  width,
  height,
  body,
  fit,
});

// Gradients of the picture being drawn; `draw` clears them for each picture.
let paints = new Map<string, string>();
let names = 0;

export const freshId = () => `n${(names++).toString(36)}`;

/** Registers a definition whose id is the placeholder ID, and returns its real id. Equal definitions are shared. */
export function define(markup: string): string {
  const known = paints.get(markup);
  if (known) return known;
  const id = freshId();
  paints.set(markup, id);
  return id;
}

export function draw(recipe: () => Art): string {
  paints = new Map();
  names = 0;
  const { x, y, width, height, body, fit } = recipe();
  const defs = [...paints].map(([markup, id]) => markup.replace('ID', id)).join('');
  const ratio =
    fit === undefined
      ? ''
      : ` preserveAspectRatio="${fit === 'stretch' ? 'none' : fit === 'fill' ? 'xMidYMid slice' : 'xMidYMax slice'}"`;
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${round(width)}" height="${round(height)}"` +
    ` viewBox="${[x, y, width, height].map(round).join(' ')}"${ratio}>` +
    `${defs && `<defs>${defs}</defs>`}${body}</svg>`
  );
}

export const round = (value: number) => Math.round(value * 100) / 100;

type Stop = string | [colour: string, at: number, opacity?: number];

function stops(list: Stop[]): string {
  return list
    .map((stop, index) => {
      const [colour, at, opacity = 1] =
        typeof stop === 'string' ? [stop, index / Math.max(1, list.length - 1)] : stop;
      return `<stop offset="${round(at)}" stop-color="${colour}"${opacity < 1 ? ` stop-opacity="${opacity}"` : ''}/>`;
    })
    .join('');
}

/** Returns a vertical gradient over the shape that it fills. */
export const down = (...list: Stop[]) =>
  `url(#${define(`<linearGradient id="ID" x2="0" y2="1">${stops(list)}</linearGradient>`)})`;
/** Returns a gradient with light from the upper left, as everywhere in the game. */
export const lit = (...list: Stop[]) =>
  `url(#${define(`<linearGradient id="ID" x1=".15" x2=".75" y2="1">${stops(list)}</linearGradient>`)})`;
export const across = (...list: Stop[]) =>
  `url(#${define(`<linearGradient id="ID">${stops(list)}</linearGradient>`)})`;
/** Returns a gradient between two points, in the picture's units. */
export const between = (x1: number, y1: number, x2: number, y2: number, ...list: Stop[]) =>
  `url(#${define(`<linearGradient id="ID" gradientUnits="userSpaceOnUse" x1="${round(x1)}" y1="${round(y1)}" x2="${round(x2)}" y2="${round(y2)}">${stops(list)}</linearGradient>`)})`;
/** Returns a radial gradient for light around a point, in the picture's units. */
export const glow = (cx: number, cy: number, r: number, ...list: Stop[]) =>
  `url(#${define(`<radialGradient id="ID" gradientUnits="userSpaceOnUse" cx="${round(cx)}" cy="${round(cy)}" r="${round(r)}">${stops(list)}</radialGradient>`)})`;

export const clip = (shape: string, body: string) =>
  `<g clip-path="url(#${define(`<clipPath id="ID">${shape}</clipPath>`)})">${body}</g>`;

export interface Placing {
  tilt?: number;
  mirrored?: boolean;
}

/** Places art with its centre at (cx, cy) and the given width. */
export function put(piece: Art, cx: number, cy: number, width: number, placing: Placing = {}): string {
  const { tilt = 0, mirrored = false } = placing;
  const scale = width / piece.width;
  const turn = tilt ? ` rotate(${round(tilt)})` : '';
  const size = mirrored
    ? ` scale(${round4(-scale)} ${round4(scale)})`
    : scale === 1
      ? ''
      : ` scale(${round4(scale)})`;
  const centre = ` translate(${round(-piece.x - piece.width / 2)} ${round(-piece.y - piece.height / 2)})`;
  return `<g transform="translate(${round(cx)} ${round(cy)})${turn}${size}${centre}">${piece.body}</g>`;
}

const round4 = (value: number) => Math.round(value * 10000) / 10000;

/** Centres art in a picture of the given size, with space around it. */
export function framed(piece: Art, width: number, height = width, room = 0): Art {
  const scale = Math.min((width - 2 * room) / piece.width, (height - 2 * room) / piece.height);
  return art(width, height, put(piece, width / 2, height / 2, piece.width * scale));
}

/** Renames the ids of a body of markup, so that several bodies can share a picture. */
export function withOwnIds(body: string): string {
  const prefix = freshId();
  return body.replace(/id="|url\(#|href="#/g, (start) => start + prefix);
}

const drawn = new Map<string, { box: number[]; body: string }>();
const folder = new URL('../../../assets/images/', import.meta.url);

/** Reads a finished picture of assets/images. */
export function finished(name: string): Art {
  let entry = drawn.get(name);
  if (!entry) {
    const file = readFileSync(new URL(`${name}.svg`, folder), 'utf8');
    const box = /viewBox="([^"]+)"/
      .exec(file)![1]!
      .split(/[\s,]+/)
      .map(Number);
    const body = file
      .replace(/^.*?<svg[^>]*>/s, '')
      .replace(/<\/svg>\s*$/, '')
      .replace(/<title>.*?<\/title>/s, '')
      .replace(/<!--.*?-->/gs, '');
    entry = { box, body };
    drawn.set(name, entry);
  }
  const [x = 0, y = 0, width = 0, height = 0] = entry.box;
  return { x, y, width, height, body: withOwnIds(entry.body) };
}
