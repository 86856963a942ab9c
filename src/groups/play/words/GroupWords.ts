import type { Group } from '../../../records/groups/Group';
import type { Word } from '../../../records/Word';
import { GroupGallery } from '../../../registry/contracts/GroupGallery';
import { GroupsService } from '../../../registry/contracts/GroupsService';
import { type WordChoice, WordChoiceService } from '../../../registry/contracts/WordService';
import { service } from '../../../registry/services';
import type { WordSelectionDelegate } from '../../../words/choice/WordSelectionDelegate';
import { groupProperties } from '../groupProperties';

/** Word selection for the player's drawing on a group's canvas. */
export class GroupWords implements WordSelectionDelegate {
  readonly id;
  readonly properties;
  private level: number | undefined;
  /** Words that the group has drawn lately, and those that the player has turned down. */
  private recentWords: readonly string[] = [];

  constructor(
    group: Group,
    readonly draw: (word: Word) => void,
  ) {
    this.id = group.id;
    this.properties = groupProperties(group);
  }

  async prepare(): Promise<void> {
    const [level, words] = await Promise.all([
      service(GroupsService).groupAverageLevel(this.id),
      service(GroupGallery).recentGroupWords(this.id),
    ]);
    this.level = level;
    this.recentWords = words;
  }

  offer(): WordChoice {
    return service(WordChoiceService).buildWordChoices(this.id, this.knownLevel, this.recentWords);
  }

  refresh(old: WordChoice): WordChoice {
    this.recentWords = [...this.recentWords, ...Object.values(old.words).map(({ word }) => word)];
    return service(WordChoiceService).refreshWordChoice(this.id, old, this.knownLevel, this.recentWords);
  }

  private get knownLevel(): number {
    if (this.level === undefined) throw new Error('The group is still loading');
    return this.level;
  }
}
