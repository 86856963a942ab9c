export * from './emoji.ts';
export * from './lettering.ts';
export * from './line.ts';
export * from './shapes.ts';
export * from './svg.ts';
