import { useEffect, useRef } from 'react';
import { Choreography } from './Choreography';

/** Plays a scene once the view is on screen, from the start again when `cue` changes; it ends with the view. */
export function useChoreography(script: (scene: Choreography) => Promise<void>, cue: unknown = true): void {
  const latest = useRef(script);
  latest.current = script;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the cue starts the scene
  useEffect(() => {
    const scene = new Choreography();
    scene.run((scene) => latest.current(scene)).catch(reportError);
    return () => scene.close();
  }, [cue]);
}
