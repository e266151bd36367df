/**
 * What lies over a streamer's picture: alerts, the streak that is running, the goal and the five who give most. It only
 * listens, and draws the picture of the session that the server sends.
 */
import { elById, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { asRecord, isRecord, type RawRecord } from '@/base/fields';
import { backEndAddress, linkParameters } from '@/site/stream/pageSettings';
import { StreamSocket } from '@/site/stream/StreamSocket';
import { STREAK_SHOWN_MS, STREAM_BOUNDS, tierOf } from '@/site/stream/streamProtocol';
import { AlertZone } from './AlertZone';
import { GoalBox } from './GoalBox';
import { runDemo } from './overlayDemo';
import { num, txt } from './overlayValues';

/** In the link: alerts, goal ("meta"), top list, streak. */
type Part = 'a' | 'm' | 't' | 's';

const STATUS = {
  incomplete: 'Link do overlay incompleto: gere de novo no jogo (ou use #demo=1 para ver a prévia).',
  off: 'Overlay desligado (sessão encerrada ou link trocado).',
  lost: 'Reconectando ao Corvena...',
} as const;
/** A short loss is nothing that viewers need to read about. */
const SILENT_TRIES = 2;

/**
 * Indexed by what tierOf returns, so it needs an entry for each tier from 0 to STREAM_BOUNDS.tier,
 * which is 6.
 */
const TIERS = ['NA PISTA', 'EMBALOU', 'ACELEROU', 'PEGANDO FOGO', 'IMPARÁVEL', 'INSANO', 'LENDÁRIO'] as const;
const LONGEST_NAME = 30;
const TOP = { rows: 5, glowMs: 1600 } as const;

const link = linkParameters();
const chosen = link.get('p');
/**
 * Without "p" in the link every part is shown; with p=at, only the alerts and the top list.
 */
const isChosen = (part: Part) => chosen === null || chosen.includes(part);
/** Whoever wants less motion gets no glow either. */
const isCalm = matchMedia('(prefers-reduced-motion: reduce)').matches;

const alertZone = new AlertZone(elById('alerts'), isChosen('a'));
const goalBox = new GoalBox(isChosen('m'));
let streakKey = '';
let streakTimer: ReturnType<typeof setTimeout> | undefined;
let topKey = '';
let leader = '';

/**
 * Draws a streak only when its viewer or count differs from the last one drawn, because a picture
 * may repeat a streak that is already up. A repeat must neither restart the animation nor lengthen
 * its stay.
 */
function streak(value: unknown): void {
  const box = elById('streak');
  if (!isRecord(value)) {
    setShown(box, false);
    // Forgetting the key lets the same viewer and count appear again after a picture without a
    // streak.
    streakKey = '';
    return;
  }
  const { who, n, tier } = asRecord(value);
  const key = `${who}|${n}`;
  if (!isChosen('s') || !who || key === streakKey) return;
  streakKey = key;
  setText(elById('streak-who'), txt(who, LONGEST_NAME));
  setText(elById('streak-n'), `x${num(n)}`);
  setText(elById('streak-tier'), TIERS[tierOf(tier)]);
  // A new element starts its animation anew.
  box.className = `tier-${tierOf(tier)}`;
  // The clone keeps the id, so the next elById finds the new element.
  elById('streak-n').replaceWith(elById('streak-n').cloneNode(true));
  // Otherwise the timer of the streak before would hide this one too early.
  clearTimeout(streakTimer);
  // Hiding leaves streakKey as it is, so a later picture that still carries this streak does not
  // bring it back. A new streak does, as assigning className drops the hidden class.
  streakTimer = setTimeout(() => setShown(box, false), STREAK_SHOWN_MS);
}

function top(value: unknown): void {
  const rows = Array.isArray(value) ? value.slice(0, TOP.rows).map(asRecord) : [];
  setShown(elById('top'), rows.length > 0 && isChosen('t'));
  const key = JSON.stringify(rows);
  // An unchanged list keeps its elements, and with them a glow that is still running.
  if (key === topKey) return;
  topKey = key;
  const line = ({ label, n }: RawRecord) => html`<li><span>${txt(label, LONGEST_NAME)}</span><b>${num(n)}</b></li>`;
  setHtml(elById('top-list'), html`${rows.map(line)}`);
  const first = String(rows[0]?.label ?? '');
  // The first leader of all does not glow, as there was none to overtake. If the list has become
  // empty, glow gets null and does nothing to it.
  if (first !== leader && leader && !isCalm) glow(elById('top-list').firstElementChild);
  leader = first;
}

function glow(row: Element | null): void {
  row?.classList.add('new');
  setTimeout(() => row?.classList.remove('new'), TOP.glowMs);
}

/**
 * Each picture is whole, not a change: a goal, top list, streak or pause that it leaves out gets
 * hidden.
 */
function draw(picture: RawRecord): void {
  goalBox.goal(picture.goal);
  top(picture.top);
  streak(picture.streak);
  alertZone.alerts(picture.alerts);
  setShown(elById('paused'), picture.paused === true);
}

const say = (text: string) => setText(elById('status'), text);

function connect(sid: string | null, token: string | null): void {
  if (!sid || !token) {
    say(STATUS.incomplete);
    return;
  }
  new StreamSocket(
    backEndAddress(),
    sid,
    { role: 'overlay', token: token.slice(0, STREAM_BOUNDS.token) },
    {
      accepted: () => say(''),
      heard: ({ t, d }) => {
        if (t === 'ov') draw(asRecord(d));
      },
      lost(tries) {
        // What was raised while the line was down is old by the time it returns, and must not be
        // played then.
        alertZone.forget();
        say(tries > SILENT_TRIES ? STATUS.lost : '');
      },
      dismissed: () => say(STATUS.off),
    },
  );
}

// The demo wins over a session in the same link, and opens no socket.
if (link.get('demo') === '1') {
  document.body.classList.add('demo');
  say('Prévia do overlay (dados de exemplo). Tire o "demo=1" do link para usar de verdade.');
  runDemo((picture) => draw(asRecord(picture)));
} else connect(link.get('s'), link.get('k'));
