import type { Group } from '../../../records/groups/Group';
import type { Word } from '../../../records/Word';
import { GroupGallery } from '../../../registry/contracts/GroupGallery';
import { GroupsService } from '../../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { type WordChoice, WordChoiceService } from '../../../registry/contracts/WordService';
import { service } from '../../../registry/services';
import { groupProperties } from '../../../services/groups/groupProperties';
import { loadOnce } from '../../../state/loadOnce';
import type { WordSelectionDelegate } from '../../../words/choice/WordSelectionDelegate';

/** Word selection for the player's drawing on a group's canvas. */
export class GroupWords implements WordSelectionDelegate {
  readonly id;
  readonly properties;
  /** Undefined while it is loading. */
  private level: number | undefined;
  /** Words that the group has drawn lately, and those that the player has turned down. */
  private recentWords: readonly string[] = [];

  constructor(
    group: Group,
    readonly draw: (word: Word) => void,
  ) {
    this.id = group.id;
    this.properties = groupProperties(group);
    // Also needed where the words of the last visit are offered at once: the player may ask for others.
    this.prepare().catch((error) => console.error("The group's level is unknown", error));
  }

  readonly prepare = loadOnce(async () => {
    const [level, words] = await Promise.all([
      service(GroupsService).groupAverageLevel(this.id),
      service(GroupGallery).recentGroupWords(this.id),
    ]);
    this.level = level;
    this.recentWords = [...this.recentWords, ...words];
  });

  offer(): WordChoice {
    return service(WordChoiceService).buildWordChoices(this.id, this.level, this.recentWords);
  }

  refresh(old: WordChoice): WordChoice {
    this.recentWords = [...this.recentWords, ...Object.values(old.words).map(({ word }) => word)];
    const level = this.level ?? service(OwnPlayer).currentPlayer.user.level ?? 0;
    return service(WordChoiceService).refreshWordChoice(this.id, old, level, this.recentWords);
  }
}
