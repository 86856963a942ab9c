import type { GameModel } from '../../data/games/GameModel';
import { TrackingEvent } from '../../records/tracking';
import type { Word } from '../../records/Word';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { type WordChoice, WordService } from '../../registry/contracts/WordService';
import { service } from '../../registry/services';
import { choiceProperties } from '../../services/analytics/wordProperties';
import { gameProperties } from '../../services/games/gameProperties';
import { appNavigator } from '../../ui/navigation/Navigator';
import type { WordSelectionDelegate } from '../../words/choice/WordSelectionDelegate';

/** Word selection for the player's next drawing in a game of two. */
export class GameWords implements WordSelectionDelegate {
  readonly id;
  readonly properties;

  constructor(
    private readonly game: GameModel,
    private readonly isRandomMatch: boolean,
    private readonly isNewGame: boolean,
  ) {
    // A new game without a drawing isn't saved. Its words, which may have been paid for, are saved under the
    // opponent's id.
    this.id = isNewGame ? game.opponentId : game.id;
    this.properties = gameProperties(game);
  }

  offer(): WordChoice {
    return service(WordService).gameWordChoice(this.id);
  }

  onOffered(choice: WordChoice): void {
    service(AppAnalytics).logEvent(TrackingEvent.wordSelectStart, {
      ...this.properties,
      ...choiceProperties(choice),
    });
  }

  refresh(old: WordChoice): WordChoice {
    return service(WordService).refreshGameWordChoice(this.id, old);
  }

  draw(word: Word): void {
    if (this.game.closedBecause) {
      void appNavigator.replace('/loadGame', [this.game]);
      return;
    }
    void appNavigator.replace('/draw', [this.game, word, this.isRandomMatch, this.isNewGame]);
  }
}
