import { useEffect, useEffectEvent } from 'react';
import { Choreography } from './Choreography';

/** Plays a scene when the view is on screen, again from the start when `cue` changes, and ends it with the view. */
export function useChoreography(script: (scene: Choreography) => Promise<void>, cue: unknown = true): void {
  const play = useEffectEvent(script);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the cue starts the scene
  useEffect(() => {
    const scene = new Choreography();
    scene.run(play).catch(reportError);
    return () => scene.close();
  }, [cue]);
}
