/*
 * Types a recipe as a deferred drawing, and tables with one per name.
 */
import type { Art } from '../kit/svg.ts';

export type Recipe = () => Art;
export type Recipes<Name extends string> = Record<Name, Recipe>;
