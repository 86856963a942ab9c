import { useContext, useEffectEvent, useLayoutEffect } from 'react';
import { appNavigator } from '../navigation/Navigator';
import { PageKey } from '../navigation/pageHooks';
import { Choreography } from './Choreography';

/**
 * Plays a scene when the view is on screen, again from the start when `cue` changes, and ends it with the view. While
 * another page lies above, the scene stands still: its sounds, coins and confetti would come up on that page.
 */
export function useChoreography(script: (scene: Choreography) => Promise<void>, cue: unknown = true): void {
  const page = useContext(PageKey);
  const play = useEffectEvent(script);
  // Before the first frame, which would show everything at the place where its motion ends.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the cue starts the scene
  useLayoutEffect(() => {
    const scene = new Choreography(() => appNavigator.whenUncovered(page));
    scene.run(play).catch(reportError);
    return () => scene.close();
  }, [cue]);
}
