import type { GameModel } from '../../data/games/GameModel';
import type { EventEntry } from '../../records/events/EventRecord';
import type { Group } from '../../records/groups/Group';
import type { PlayerRecord } from '../../records/PlayerRecord';

/** The data of each kind of card. */
interface Subjects {
  randomMatch: unknown;
  chatWithPlayer: { readonly game: GameModel };
  yourTurnDraw: { readonly game: GameModel };
  yourTurnGuess: { readonly game: GameModel };
  newOpponentOnline: { readonly player: PlayerRecord };
  newOpponentOffline: { readonly player: PlayerRecord };
  turnOnNotification: unknown;
  inviteFriend: unknown;
  signInWithFacebook: unknown;
  discoverGroup: unknown;
  recommendedGroup: { readonly group: Group };
  scrawlixEventCard: { readonly entry: EventEntry };
  yourTurnGroup: { readonly group: Group };
}
export type HomeCardType = keyof Subjects;

export type HomeCardOf<Kind extends HomeCardType> = { readonly kind: Kind } & Subjects[Kind];
/** A large card on home that suggests what to do next. */
export type HomeCard = { [Kind in HomeCardType]: HomeCardOf<Kind> }[HomeCardType];
