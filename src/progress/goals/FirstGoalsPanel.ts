/** The lobby's panel of what to do next: the step of the journey, or a beginner's first goals. */
import { accountLevel } from '@/account/accountLevel';
import { elById, onClickIn, setShown } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { DAY_MS } from '@/base/durations';
import { isOneOf, keysOf } from '@/base/fields';
import { readText, writeText } from '@/base/storage';
import { markSeen } from '@/coach/firstRun';
import type { Game } from '@/core/Game';
import { enterFree } from '@/online/queue/queueEntry';
import { icon } from '@/shell/look/icon';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import { funnel } from '@/site/funnelSteps';
import { hasChatted, racedOnline } from '@/site/raceCounter';
import { type FirstGoal, firstGoalsList, type GoalAction } from './firstGoals';
import { isBeginner, journeyOf } from './journey';
import type { JourneyRecord, JourneyStep } from './journeyRecords';
import { currentStepHtml, racesLeftText, stepReward, stepTitle } from './journeyWords';
import './firstGoals.lazy.css';

/** By the cross in its corner. */
const HIDDEN = { days: 2 } as const;

registerTexts({
  'lobby.g.aria': 'Primeiros passos',
  'lobby.g.show': 'Mostrar as metas',
  'lobby.g.hide': 'Recolher as metas',
});
// The second argument fills {days} from the constant, so the label is asked for without values and
// cannot drift from the real duration.
registerTexts({ 'lobby.g.x': 'Esconder por {days} dias' }, HIDDEN);

/**
 * `folded` holds "1" or "0", and nothing until the player first presses the toggle; `hiddenUntil`
 * holds a time in ms as text.
 */
const KEYS = { folded: 'corvena.metasMin', hiddenUntil: 'corvena.metasOff' } as const;
/**
 * Keyed by a goal's action. `online` is absent because `go` handles it without a button.
 */
const BUTTONS = { account: 'btn-account', race: 'btn-start', chat: 'btn-community' } as const;
const MOST_ROWS = 3;
/** On a lower or an upright screen, the panel starts folded. */
const OPEN_FROM_HEIGHT = 700;

/** The panel's content, whichever of the two it shows. */
interface View {
  isJourney: boolean;
  label: string;
  title: string;
  /**
   * Counts the whole list, not just the rows on show.
   */
  done: number;
  of: number;
  /**
   * The short text in the header, part of the markup whether folded or not.
   */
  peek: HtmlValue;
  rows: Markup[];
}

/**
 * Everything shown is worked out again on each `paint`, from the account, the race count and the
 * stored choices. The panel keeps no copy of them, so a change shows only once somebody paints.
 */
export class FirstGoalsPanel {
  private readonly root = document.createElement('section');

  constructor(private readonly game: Game) {
    this.root.id = 'fgoals';
    this.root.className = 'fgoals hidden';
    // `menu-list` must be a direct child of `lobby-side`, or the insertion throws.
    elById('lobby-side').insertBefore(this.root, elById('menu-list'));
    // One listener on the root serves the buttons that later paints put inside it.
    onClickIn(this.root, 'button', (button) => this.press(button));
    onLangChange(() => this.paint());
  }

  paint(): void {
    const { root, game } = this;
    const journey = journeyOf(game.account.user);
    // Being hidden comes before both views, and a journey comes before the first goals.
    const view = isHidden() ? null : journey ? journeyView(journey) : this.goalsView();
    setShown(root, view !== null);
    if (!view) return;
    // Runs on every paint that shows the journey, even a folded one.
    if (view.isJourney) funnel('jv');
    const folded = isFolded();
    root.classList.toggle('is-min', folded);
    root.classList.toggle('is-j10', view.isJourney);
    root.ariaLabel = view.label;
    redraw(root, panelHtml(view, folded));
  }

  /**
   * For a logged-out player with 4 races, no levels and no online race, the goals are 3 races
   * (done), account, online and 10 races: the header reads 1/4 and the other three are the rows.
   */
  private goalsView(): View | null {
    const { account, onb } = this.game;
    const goals = firstGoalsList({
      races: onb.races,
      loggedIn: account.loggedIn,
      level: accountLevel(account.user)?.n ?? null,
      racedOnline: racedOnline(),
      hasChatted: hasChatted(),
    });
    const open = goals.filter(({ done }) => !done).slice(0, MOST_ROWS);
    // Also guards `open[0]` below, which needs at least one open goal.
    if (!isBeginner(onb.races) || open.length === 0) return null;
    const title = tr('lobby.g.aria');
    return {
      isJourney: false,
      label: title,
      title,
      done: goals.filter(({ done }) => done).length,
      of: goals.length,
      peek: [open[0].text, open[0].prog && ` ${open[0].prog.join('/')}`],
      rows: open.map(goalHtml),
    };
  }

  /** Where the lobby has folded it for want of room, other things make room for what the player wants to see. */
  private fold(folded: boolean): void {
    writeText(KEYS.folded, folded ? '1' : '0');
    this.root.classList.toggle('is-asked', !folded);
  }

  private press({ id, dataset }: HTMLElement): void {
    // With a non-empty `data-fit` on the root, the press always asks to unfold, even if the stored
    // choice is already open.
    if (id === 'fg-tg') this.fold(!isFolded() && !this.root.dataset.fit);
    else if (id === 'fg-x') writeText(KEYS.hiddenUntil, String(Date.now() + HIDDEN.days * DAY_MS));
    else this.go(dataset.act);
    // Needed for the toggle and the cross, which only write to storage; this paint is what folds
    // or hides the panel.
    this.paint();
  }

  private go(act: string | undefined): void {
    const { game } = this;
    // The rows act only while the game is in the menu and the menu is the screen on top.
    if (game.state !== 'menu' || game.hud.current !== 'menu') return;
    if (act === 'online') {
      // This way in does not press `btn-multiplayer`, so it is marked as seen here.
      markSeen(game.onb, 'btn-multiplayer');
      enterFree(game);
    } else if (isOneOf(act, keysOf(BUTTONS))) elById(BUTTONS[act]).click();
  }
}

/** A time that cannot be read hides nothing. */
const isHidden = (): boolean => Number(readText(KEYS.hiddenUntil)) > Date.now();

/**
 * The player's own choice wins. Without one the screen decides at each call: 1280×720 starts open,
 * 800×600 starts folded because 600 is below 700.
 */
function isFolded(): boolean {
  const stored = readText(KEYS.folded);
  if (stored === '0' || stored === '1') return stored === '1';
  return innerWidth < innerHeight || innerHeight < OPEN_FROM_HEIGHT;
}

function journeyView(journey: JourneyRecord): View {
  const { steps, next, n } = journey;
  const isCurrent = ({ id }: JourneyStep) => id === next;
  // The current step goes first and is left out of the second part, so it cannot appear twice.
  // With steps 1 to 10 in order, three done and the fourth next, the rows are 4, 5 and 6.
  const rows = [...steps.filter(isCurrent), ...steps.filter((step) => !isCurrent(step) && !step.done)];
  return {
    isJourney: true,
    label: tr('fr.j.aria'),
    title: tr('fr.j.title'),
    done: n,
    of: steps.length,
    peek: currentStepHtml(journey),
    rows: rows.slice(0, MOST_ROWS).map((step) => stepHtml(step, isCurrent(step) && journey)),
  };
}

/**
 * Folded, the rows are left out of the markup altogether, not just covered by a style. The
 * toggle's label names what a press will do, while `aria-expanded` tells the present state.
 */
function panelHtml({ title, done, of, peek, rows }: View, folded: boolean): Markup {
  return html`<header>
      <button type="button" id="fg-tg" aria-expanded="${String(!folded)}" aria-label="${tr(folded ? 'lobby.g.show' : 'lobby.g.hide')}">
        <b>${title}</b> <span class="fg-n">${done}/${of}</span>
        <span class="fg-peek">${peek}</span>${icon('right')}
      </button>
      <button type="button" class="ico-btn" id="fg-x" aria-label="${tr('lobby.g.x')}">${icon('x')}</button>
    </header>
    ${!folded && html`<div class="fg-rows">${rows}</div>`}`;
}

function goalHtml({ act, text, prog }: FirstGoal, index: number): Markup {
  // Only open goals come here, so index 0 is the next one to do. Progress of 4 out of 10 gives a
  // bar of 40%; goals without `prog` show their text alone.
  return rowHtml(act, index === 0 && 'is-next', [
    html`<span>${text}</span>`,
    prog &&
      html`<span class="bar" style="--v:${Math.round((prog[0] / prog[1]) * 100)}%"><i></i></span><b class="fg-n">${prog.join('/')}</b>`,
  ]);
}

/** @param journey only for its current step, which tells how far it is */
function stepHtml(step: JourneyStep, journey: JourneyRecord | false): Markup {
  // Left out for an online step, and for any step but the current one, where `journey` is false.
  const left = journey && !step.online && html` <small>${racesLeftText(journey)}</small>`;
  return rowHtml(
    step.online ? 'online' : 'race',
    journey && 'is-next',
    html`<span>${stepTitle(step)} · ${stepReward(step)}${left}</span>`,
  );
}

/**
 * `data-act` is what `press` hands to `go`, so a new action needs a case there or an entry in
 * `BUTTONS`.
 */
function rowHtml(act: GoalAction, marks: HtmlValue, content: HtmlValue): Markup {
  return html`<button type="button" class="fg-row ${marks}" data-act="${act}"><i class="fg-dot" aria-hidden="true"></i>${content}</button>`;
}
