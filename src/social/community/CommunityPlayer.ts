/**
 * All that the community keeps of the player who is signed in. The next player gets a new one, so that nothing of the
 * last one stays; an answer that comes late belongs to the record that was there when it was asked for.
 */
import { OneAtATime } from '@/base/loading/OneAtATime';
import type { ChatMessage, ChatSettings, DmEntry } from '../chat/chatRecords';
import type { ClanListEntry, ClanRecord, ClanState } from '../clans/clanRecords';
import type { ChatChannel } from './channels/ChatChannel';
import { MentionNews } from './menu/mentionNews';

/** What becomes of a call to a queue or a convoy: the id of its card, or why there is none. */
export type CallAnswer = { ok: true; id: string } | { ok: false; error: string; wait?: number };

export class CommunityPlayer {
  settings: ChatSettings | null = null;
  /** Their clan and their invitations; null until the server has told. */
  mine: ClanState | null = null;
  /** In lower case. */
  blocks: ReadonlySet<string> = new Set();
  readonly channels = new Map<string, ChatChannel>();

  /** The calls that wait for an answer, by the id that it comes with. */
  readonly calls = new Map<string, (answer: CallAnswer) => void>();
  /** The card with which this player has called others into their queue. */
  queueCardId = '';
  /** The giveaways that were claimed here. */
  readonly dropsMine = new Set<string>();
  /** The message whose author's card is open. */
  sheetFor: ChatMessage | null = null;

  readonly mentionNews = new MentionNews();
  readonly dms = new Conversations();
  readonly clans = new ClanBrowsing();

  constructor(
    /** Empty for a guest. */
    readonly name: string,
    /** Under what the device keeps what they have read. */
    readonly key: string,
  ) {}

  /** The channel of their clan; empty without one. */
  get clanCh(): string {
    const clan = this.mine ? this.mine.clan : this.settings?.clan;
    return clan ? `clan-${clan.id}` : '';
  }

  isMe(name: string): boolean {
    return this.name !== '' && name.toLowerCase() === this.name.toLowerCase();
  }

  isBlocked(name: string): boolean {
    return this.blocks.has(name.toLowerCase());
  }
}

export class Conversations {
  /** Null until the server has told. */
  list: DmEntry[] | null = null;
  /** The friend whose conversation is open. */
  peer: DmEntry | null = null;
  /** Conversations with something new in them. */
  unread = 0;
  /** When the list was last asked for, on the page's clock; in the future, to put off the next time. */
  askedAt = -Infinity;
  /** Shown once, above the list. */
  fault = '';
  /** Unread mentions in all channels. */
  mentions = 0;
}

/** What the clan's panes show. */
export class ClanBrowsing {
  viewClan: ClanRecord | null = null;
  clanList: ClanListEntry[] | null = null;
  clanQuery = '';
  friendsCache: string[] | null = null;
  /** An act is on its way: what comes otherwise would be older than its answer. */
  readonly act = new OneAtATime();
}
