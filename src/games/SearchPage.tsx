import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { NewGameSheet } from './NewGameSheet';

/** `NewGameSheet` as a page of its own. */
export default function SearchPage() {
  return (
    <ScreenBackground>
      <NewGameSheet />
    </ScreenBackground>
  );
}
