import type { PlayerInventory } from '../../records/PlayerInventory';
import {
  emptyPlayerRecord,
  isEmptyPlayer,
  type PlayerRecord,
  playerDisplayName,
} from '../../records/PlayerRecord';
import { isPhotoAddress } from '../../records/UserData';
import type { PlayerCreation } from '../../registry/contracts/PlayerCreation';
import type { LiveOwnPlayer } from './LiveOwnPlayer';
import type { MetPlayers } from './MetPlayers';
import { NameSearch } from './NameSearch';
import type { PlayerRepository } from './PlayerRepository';
import { nameNumberWidths, userNameBase, validateUserName, withNameNumber } from './userNames';

export interface PlayerCreationOptions {
  readonly repository: PlayerRepository;
  readonly own: LiveOwnPlayer;
  readonly players: MetPlayers;
  /** Returns the coins, boosts and colours that a new player starts with. */
  readonly defaultInventory: () => Promise<PlayerInventory>;
  readonly generateUserName: (numberWidth: number) => string | Promise<string>;
}

export class LivePlayerCreation implements PlayerCreation {
  private readonly nameCheck = new NameSearch({
    find: async (text) => {
      const namesake = await this.findNamesake(text);
      return isEmptyPlayer(namesake) ? [] : [namesake];
    },
    validate: validateUserName,
    failed: 'none',
  });

  readonly playerNameCheckResults = this.nameCheck.results;

  constructor(private readonly options: PlayerCreationOptions) {}

  close(): void {
    this.nameCheck.close();
  }

  async createPlayerFromDisplayName(displayName: string, photo: string): Promise<PlayerRecord> {
    const { generateUserName } = this.options;
    const numbered = (width: number) => withNameNumber(userNameBase(displayName), width);
    for (const candidate of displayName ? [numbered, generateUserName] : [generateUserName]) {
      for (const width of nameNumberWidths) {
        const name = await candidate(width);
        if (this.metNamesake(name) || validateUserName(name) !== undefined) continue;
        // Asking first whether the name is free would cost another wait. Creating the player tells it, too.
        const player = await this.createPlayer(name, displayName, photo);
        if (!isEmptyPlayer(player)) return player;
      }
    }
    return emptyPlayerRecord;
  }

  async createPlayer(userName: string, displayName: string, photo: string): Promise<PlayerRecord> {
    const { repository, own, defaultInventory } = this.options;
    const created = await repository.createUserDocument(
      displayName.slice(0, 100),
      isPhotoAddress(photo, own.playerId) ? photo : '',
      userName.normalize().toLowerCase(),
      await defaultInventory(),
    );
    if (!created.ok && created.errorCode !== 3) throw new Error(created.message);
    if (created.ok) own.take(created.value);
    return own.currentPlayer;
  }

  async generateAvailableUserName(): Promise<string> {
    for (const width of nameNumberWidths) {
      const name = await this.options.generateUserName(width);
      if (isEmptyPlayer(await this.findNamesake(name))) return name;
    }
    return '';
  }

  /** Returns another player with this name; the empty record if the name is free or the player's own. */
  async findNamesake(name: string): Promise<PlayerRecord> {
    const { repository, own, players } = this.options;
    const met = this.metNamesake(name);
    if (met) return met;
    const found = await repository.findUserByName(name);
    // The name can be the player's own already if an earlier response was lost.
    if (found.ok && found.value.id === own.playerId) return emptyPlayerRecord;
    if (found.ok) return players.fetchPlayer(found.value.id);
    if (found.errorCode !== 1) throw new Error(found.message);
    return emptyPlayerRecord;
  }

  checkPlayerName(text: string): void {
    this.nameCheck.search(text);
  }

  private metNamesake(name: string): PlayerRecord | undefined {
    const { own, players } = this.options;
    return [...players.all].find(
      (player) => player.user.id !== own.playerId && playerDisplayName(player) === name,
    );
  }
}
