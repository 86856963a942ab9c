import type { StoredMap } from '../../src/backend/Documents';
import { gameChanges } from '../../src/data/games/gameChanges';
import {
  canvasStateOf,
  drawingToGuess,
  finishedGuess,
  opponentIdOf,
  sentDrawing,
  watchedPlayback,
} from '../../src/data/games/turnRules';
import { chooseReplaySpeed } from '../../src/drawing/replaySpeed';
import type { Random } from '../../src/random';
import { drawingCaptionShape, gameDrawingToMap, newGameDrawing } from '../../src/records/DrawingData';
import { documentPath } from '../../src/records/documentPath';
import { type GameData, readGameData } from '../../src/records/GameData';
import { guessRecordToJson, newGuessRecord } from '../../src/records/GuessRecord';
import { type MatchData, newMatchData, readMatchData } from '../../src/records/MatchData';
import type { StatsData } from '../../src/records/StatsData';
import { newUuid } from '../../src/records/uuid';
import { second } from '../../src/state/durations';
import type { OpenCommit } from '../documents/Commits';
import { isHiddenPlayer } from '../documents/rules/common';
import type { FunctionTopic } from '../functions/Functions';
import { beginMatchedGame } from '../functions/matches';
import { playTogether } from '../functions/playTogether';
import { RobotPlans } from './RobotPlans';
import { drawFromLibrary, nextWord } from './robotDrawing';
import { makeRobotGuess } from './robotGuess';
import { isRobot, robotList } from './robotList';
import { type Duration, gameMoves, matchAnswer, peopleFirst } from './robotTimes';
import { pickDifficulty } from './robotWords';

export interface RobotOptions {
  readonly random?: Random;
  /** Factor on the duration of moves: 1 for human speed, 0 for immediate moves. */
  readonly pace?: number;
}

/** Players with fewer drawings count as new: robots draw easy words for them and guess all their drawings. */
const minExperiencedDrawings = 10;

export const answeringPlayers = 'robots answer players';

/**
 * A few robots that keep new players company: they can be found by search, take random matches without another
 * opponent, and answer every turn.
 */
export function robotGamePlay(options: RobotOptions = {}): FunctionTopic {
  const plans = new RobotPlans('games');
  const robots = new RobotGames(options, plans);
  return {
    reactions: [
      { on: 'games_v1', run: ({ after, documents }) => after && robots.notice(after, documents) },
      { on: 'matchmaking', run: ({ after, documents }) => after && robots.noticeRequest(after, documents) },
      { on: 'users/games', run: ({ path, documents }) => forgetGameList(path[1]!, documents) },
    ],
    jobs: [plans.job(answeringPlayers, (id, documents) => robots.act(id, documents))],
  };
}

/**
 * Deletes a robot's list of games. Phones add each new game to the lists of both players; a robot's would soon be too
 * large for a document, and nothing reads it.
 */
function forgetGameList(playerId: string, documents: OpenCommit): void {
  if (isRobot(playerId)) documents.delete(documentPath('users/games', playerId, 'gameList'));
}

class RobotGames {
  private readonly random: Random;
  private readonly pace: number;

  constructor(
    { random = Math.random, pace = 1 }: RobotOptions,
    /** Planned moves, by the id of the game or match request. */
    private readonly plans: RobotPlans,
  ) {
    this.random = random;
    this.pace = pace;
  }

  /** Plans a move if the game is waiting for a robot. */
  notice(stored: StoredMap, documents: OpenCommit): void {
    const game = readGameData(stored);
    const playerId = game.players.find(isRobot);
    if (!playerId) return;
    const duration = game.status === 'active' && gameMoves[canvasStateOf(game, playerId)];
    if (duration) this.plan(game.id, duration, documents);
    else this.plans.drop(game.id, documents);
  }

  noticeRequest(stored: StoredMap, documents: OpenCommit): void {
    const { id, createdBy, matched } = readMatchData(stored);
    if (matched) this.plans.drop(id, documents);
    else if (!isRobot(createdBy)) this.plan(id, matchAnswer, documents);
  }

  /** Makes the planned move, unless the game or request was deleted in the meantime. */
  act(id: string, documents: OpenCommit): void {
    const request = documents.get(documentPath('matchmaking', id));
    if (request) this.takeMatch(readMatchData(request), documents);
    const game = documents.get(documentPath('games_v1', id));
    if (game) this.play(readGameData(game), documents);
  }

  private plan(id: string, [least, most]: Duration, documents: OpenCommit): void {
    if (this.plans.timeOf(id, documents) !== undefined) return;
    const wait = second * this.pace * (least + this.random() * (most - least));
    this.plans.plan(id, documents.now.toMillis() + wait, documents);
  }

  /**
   * Gives a waiting player a robot as the opponent. Who plays with all robots already is left to other people for a
   * while: otherwise these would only meet if they looked for a match within the same seconds.
   */
  private takeMatch(request: MatchData, documents: OpenCommit): void {
    const { createdBy, createdAt, matched } = request;
    if (matched || isHiddenPlayer(documents.get(documentPath('users', createdBy)))) return;
    // Not random: on a hosted project this runs several times, and would read another robot's documents each time.
    const first = createdAt.toMillis() % robotList.length;
    const turns = [...robotList.slice(first), ...robotList.slice(0, first)];
    const stranger = turns.find(({ id }) => !playTogether(documents, createdBy, id));
    const peopleFirstUntil = createdAt.toMillis() + peopleFirst.match;
    if (!stranger && peopleFirstUntil > documents.now.toMillis()) {
      this.plans.plan(request.id, peopleFirstUntil, documents);
      return;
    }
    const robot = stranger ?? turns.find(({ id }) => !playTogether(documents, createdBy, id, 'blocked'));
    if (!robot) return;
    const drawingKey = this.draw(robot.id, createdBy, '', '', documents);
    beginMatchedGame(documents, request, newMatchData(newUuid(), robot.id, drawingKey));
  }

  private play(game: GameData, documents: OpenCommit): void {
    const playerId = game.players.find(isRobot);
    if (!playerId || game.status !== 'active') return;
    const moved = this.move(game, playerId, documents);
    if (moved) documents.update(documentPath('games_v1', game.id), gameChanges(game, moved));
  }

  private move(game: GameData, playerId: string, documents: OpenCommit): GameData | undefined {
    const now = documents.now;
    switch (canvasStateOf(game, playerId)) {
      case 'draw': {
        const canvasId = game.canvasData[playerId]!.id;
        const drawingKey = this.draw(playerId, opponentIdOf(game, playerId), game.id, canvasId, documents);
        return sentDrawing(game, playerId, drawingKey, now);
      }
      case 'guess':
        return finishedGuess(game, playerId, this.guess(game, playerId, documents), now);
      case 'playback':
        return watchedPlayback(game, playerId, now);
      default:
        return undefined;
    }
  }

  /** Stores a new drawing and returns its id. */
  private draw(
    playerId: string,
    guesserId: string,
    gameId: string,
    canvasId: string,
    documents: OpenCommit,
  ): string {
    const difficulty = isNewPlayer(guesserId, documents) ? 'easy' : pickDifficulty(this.random);
    const received = countOf('drawingsReceived', guesserId, documents);
    const next = nextWord(difficulty, guesserId, received);
    const drawing = drawFromLibrary(next, documents.now, (word) =>
      newGameDrawing(gameId, canvasId, playerId, word),
    );
    documents.set(documentPath('drawings_v3', drawing.id), gameDrawingToMap(drawing));
    return drawing.id;
  }

  /** Stores the guess for its replay. Returns true if it was right, and false also if the drawing is missing. */
  private guess(game: GameData, playerId: string, documents: OpenCommit): boolean {
    const drawingKey = drawingToGuess(game, playerId) ?? '';
    const drawing = documents.get(documentPath('drawings_v3', drawingKey));
    if (!drawing) return false;
    const { word, drawingTime = 0 } = drawingCaptionShape.read(drawing).meta;
    const lookingTime = (0.6 * drawingTime) / chooseReplaySpeed(drawingTime);
    const { tileSet, commands, guessed } = makeRobotGuess(
      word.word,
      lookingTime,
      this.random,
      isNewPlayer(opponentIdOf(game, playerId), documents),
    );
    const turn = { dkey: drawingKey, word: word.word.toUpperCase(), tileSet, pid: playerId, gid: game.id };
    const record = newGuessRecord({ ...turn, cid: String(drawing.cid) });
    record.commands.push(...commands);
    const guessTime = commands.reduce((total, { ctime }) => total + ctime, 0);
    record.result = { guessed, previousStreak: game.streak, guessTime };
    documents.set(documentPath('drawings_v3/guess_records', drawingKey, playerId), guessRecordToJson(record));
    return guessed;
  }
}

const isNewPlayer = (playerId: string, documents: OpenCommit): boolean =>
  countOf('drawings', playerId, documents) < minExperiencedDrawings;

function countOf(counter: keyof StatsData, playerId: string, documents: OpenCommit): number {
  const stats = documents.get(documentPath('users', playerId))?.stats as StoredMap | undefined;
  return Number(stats?.[counter] ?? 0);
}
