// The players' mailboxes. A letter is sent under a source key, once for an account, so whatever pays by letter can be
// repeated without paying twice.
import type { BackEnd } from '../BackEnd';
import { defineReasons, type Reason, type Worded, worded } from '../http/reasons';
import { sendPush } from '../push/sendPush';
import type { Why } from '../wallet/ledger';
import { grant, type Reward } from '../wallet/rewards';

const sender = defineReasons({ 'letter.team': 'Equipe Corvena' });

interface NewLetter {
  /** What it is for: "daily:2026-10-07". */
  source: Why;
  title: Reason;
  text: Reason;
  reward?: Reward;
  /** A player's name; without one the letter is the team's. */
  from?: string;
  /** A button that the mailbox shows under it. */
  action?: 'link-email' | 'pix' | 'suporte' | 'revisao';
  /** Of a letter about an unpaid Pix: the charge. */
  pix?: string;
  /** The code of a party that it invites to. */
  grupo?: string;
  /** When its button ends. */
  exp?: number;
  /** It takes the place of the last letter from there, and rings no phone: its player is in the game. */
  renews?: true;
  /** A friend's gift, which waits to be opened. */
  gift?: LetterGift;
}

interface LetterGift {
  id: string;
  from: string;
  msg?: string;
}

type Content = Worded<'title' | 'text'> & Omit<NewLetter, 'source' | 'title' | 'text' | 'renews'> & { from: string };

interface LetterState {
  id: number;
  at: number;
  read: boolean;
  claimed: boolean;
}

export type Letter = Content & LetterState;

/** Answers false when the account has had this letter before. */
export function sendLetter(backEnd: BackEnd, accountId: number, letter: NewLetter): boolean {
  const { store, clock } = backEnd;
  const { source, title, text, from, renews, ...rest } = letter;
  const words = from ? { from, ...worded({ title, text }) } : worded({ title, text, from: sender('letter.team') });
  const content: Content = { ...rest, ...words };
  if (renews) store.run`DELETE FROM letters WHERE account_id = ${accountId} AND source = ${source}`;
  const added = store.run`
    INSERT OR IGNORE INTO letters (account_id, source, at, content)
    VALUES (${accountId}, ${source}, ${clock.now()}, ${content})`;
  if (added > 0 && !renews) sendPush(backEnd, accountId, { topic: 'mail', title, text, opens: 'mail' });
  return added > 0;
}

/** The rules' numbers as they were when letters did not carry them yet. */
const EARLIER_RULES: Readonly<Partial<Record<string, Record<string, string>>>> = {
  'meet.kingText': { days: '7' },
  'mod.inviteText': { days: '7' },
  'tournament.prizeGold': { realField: '30' },
};

function withEarlierRules({ i18n, ...content }: Content): Content {
  const [key, values] = i18n.text;
  return { ...content, i18n: { ...i18n, text: [key, { ...EARLIER_RULES[key], ...values }] } };
}

/** Newest first. */
export function lettersOf({ store }: BackEnd, accountId: number): Letter[] {
  const rows = store.all<LetterState & { content: Content }>`
    SELECT id, at, read, claimed, content FROM letters WHERE account_id = ${accountId} AND NOT deleted ORDER BY id DESC`;
  return rows.map(({ content, ...state }) => ({ ...withEarlierRules(content), ...state }));
}

/** The reward of that letter, once it has been collected. */
export function collectedReward({ store }: BackEnd, accountId: number, source: Why): Reward | undefined {
  const letter = store.get<{ content: Content }>`
    SELECT content FROM letters WHERE account_id = ${accountId} AND source = ${source} AND claimed`;
  return letter?.content.reward;
}

export function markRead({ store }: BackEnd, letter: Letter): void {
  store.update('letters', letter.id, { read: true });
}

/** Answers what was paid: nothing when it has been collected before. */
export function claimLetter(backEnd: BackEnd, accountId: number, { id, reward }: Letter): Reward | null {
  if (!reward) return null;
  const isFirst = backEnd.store.run`UPDATE letters SET claimed = 1, read = 1 WHERE id = ${id} AND NOT claimed` > 0;
  if (isFirst) grant(backEnd, accountId, reward, `letter:${id}`);
  return isFirst ? reward : null;
}

/** A letter whose reward or gift still waits is kept. */
export function deleteLetter({ store }: BackEnd, letter: Letter): void {
  if (letter.claimed || !(letter.reward || letter.gift)) store.update('letters', letter.id, { deleted: true });
}

/** What the letter offered has been decided elsewhere. It stays as a keepsake, or goes. */
export function settleLetter({ store }: BackEnd, accountId: number, source: Why, kept: boolean): void {
  store.run`
    UPDATE letters SET claimed = 1, read = 1, deleted = ${!kept}
    WHERE account_id = ${accountId} AND source = ${source}`;
}
