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
  /** Gives a new player the first coins, boosts and colours. Leaves an existing inventory alone. */
  readonly createInventory: () => Promise<unknown>;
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
    if (displayName !== '') {
      const base = userNameBase(displayName);
      const name = await this.firstFreeName((width) => withNameNumber(base, width));
      if (validateUserName(name) === undefined) {
        const player = await this.createPlayer(name, displayName, photo);
        if (!isEmptyPlayer(player)) return player;
      }
    }
    const name = await this.generateAvailableUserName();
    return name === '' ? emptyPlayerRecord : this.createPlayer(name, displayName, photo);
  }

  async createPlayer(userName: string, displayName: string, photo: string): Promise<PlayerRecord> {
    const { repository, own, createInventory } = this.options;
    const created = await repository.createUserDocument(
      displayName.slice(0, 100),
      isPhotoAddress(photo, own.playerId) ? photo : '',
      userName.toLowerCase(),
    );
    if (!created.ok && created.errorCode !== 3) throw new Error(created.message);
    await createInventory();
    await repository.ensurePrivateUser();
    // Published last, so that everything else exists for those who wait for the player.
    if (created.ok) own.take(created.value);
    return own.currentPlayer;
  }

  generateAvailableUserName(): Promise<string> {
    return this.firstFreeName(this.options.generateUserName);
  }

  /** Returns another player with this name; the empty record if the name is free or the player's own. */
  async findNamesake(name: string): Promise<PlayerRecord> {
    const { repository, own, players } = this.options;
    for (const player of players.all) {
      if (player.user.id !== own.playerId && playerDisplayName(player) === name) return player;
    }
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

  private async firstFreeName(candidate: (width: number) => string | Promise<string>): Promise<string> {
    for (const width of nameNumberWidths) {
      const name = await candidate(width);
      if (isEmptyPlayer(await this.findNamesake(name))) return name;
    }
    return '';
  }
}
