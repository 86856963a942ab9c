import { catchError, distinctUntilChanged, EMPTY, map, type Observable, throwError } from 'rxjs';
import { type Documents, serverTime } from '../../backend/Documents';
import type { Timestamp } from '../../backend/Timestamp';
import { type Box, type ChatLogRecord, openBox } from '../../device/boxes';
import type { StoredOf } from '../../records/collections';
import { groupChatMessageTypes } from '../../records/enumerations';
import {
  type GroupChatKind,
  type GroupChatMessage,
  groupChatMessageToJson,
} from '../../records/groups/GroupChatMessage';
import { where } from '../../records/where';
import type { GroupChatService } from '../../registry/contracts/GroupChatService';
import { openCollection } from '../openCollection';
import { liveDocument } from '../streams';
import { Conversations } from './Conversations';
import { ReadMarks } from './ReadMarks';

class NoMemberError extends Error {}

/** The live query that loads each kind of message. */
const queries: Readonly<Record<GroupChatKind, 'texts' | 'events' | 'drawings' | 'quests' | 'prizes'>> = {
  text: 'texts',
  groupCreated: 'events',
  groupPlayerAdded: 'events',
  groupPlayerJoined: 'events',
  groupPlayerPromotedToOwner: 'events',
  groupPlayerPromotedToModerator: 'events',
  groupPlayerLeft: 'events',
  groupPlayerKicked: 'events',
  groupDetailsUpdated: 'events',
  groupStreakBroken: 'events',
  groupDrawingLiked: 'events',
  drawingSent: 'drawings',
  guess: 'drawings',
  attemptedGuess: 'drawings',
  drawingExpire: 'drawings',
  drawingFail: 'drawings',
  newCanvasAdded: 'drawings',
  questStarted: 'quests',
  questGoalNotAchieved: 'quests',
  questCompleted: 'quests',
  questCanvasAdded: 'prizes',
  weeklyRaceStarted: 'prizes',
  weeklyRaceCompleted: 'prizes',
};
const typesOf = (query: (typeof queries)[GroupChatKind]) => {
  const kinds = (Object.keys(queries) as GroupChatKind[]).filter((kind) => queries[kind] === query);
  const codes = kinds.map((kind) => groupChatMessageTypes[kind]);
  return where('groups/group_chat', 'type', 'in', codes);
};

const texts = typesOf('texts');
const updates = [typesOf('drawings'), typesOf('quests'), typesOf('prizes')];

/** Returns the player who wrote or caused a message; undefined for events without one. */
function actorOf(message: GroupChatMessage): string | undefined {
  if ('guesserId' in message) return message.guesserId;
  return 'senderId' in message ? message.senderId : undefined;
}

export class GroupChat implements GroupChatService {
  private readonly conversations: Conversations<GroupChatMessage, StoredOf<'groups/group_chat'>>;

  constructor(
    private readonly documents: Documents,
    private readonly playerId: string,
    box: Pick<Box<ChatLogRecord>, 'watch' | 'put'> = openBox('group_chat_log'),
  ) {
    this.conversations = new Conversations({
      documents,
      playerId,
      marks: new ReadMarks({ documents, playerId, logs: 'groups/chat_logs', box }),
      open: (groupId) => openCollection(documents, 'groups/group_chat', groupId),
      write: (message) => ({ ...groupChatMessageToJson(message), time: serverTime() }),
      setReaction: (reaction) => ({ reactions: { [playerId]: reaction } }),
      setLike: (announcementId) => ({ likeChats: { [playerId]: announcementId } }),
      timeField: ['time'],
      shown: { chat: [texts, typesOf('events')], updates },
      counted: { chat: [texts], updates },
      isOwn: (message) => actorOf(message) === playerId,
      since: (groupId) => this.joinedAt(groupId),
    });
  }

  close(): void {
    this.conversations.close();
  }

  conversation(groupId: string) {
    return this.conversations.of(groupId);
  }

  groupUnreadStream(groupId: string) {
    return this.conversations
      .unread(groupId, 'chat')
      .pipe(catchError((error) => (error instanceof NoMemberError ? EMPTY : throwError(() => error))));
  }

  /** Fails for players who aren't members: without the day of joining, no message may be shown. */
  private joinedAt(groupId: string): Observable<Timestamp> {
    return liveDocument(openCollection(this.documents, 'groups/members', groupId), this.playerId).pipe(
      map((member) => {
        if (!member?.joinedAt) throw new NoMemberError(`The player is no member of group ${groupId}`);
        return member.joinedAt;
      }),
      distinctUntilChanged((one, other) => one.equals(other)),
    );
  }
}
