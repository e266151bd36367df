/** Hangs the calendar's sky over the road, or a tournament's own, and names it in the menu. It never changes during a run. */
import { isOneOf } from '@/base/fields';
import type { Game } from '@/core/Game';
import { RUN_STATES } from '@/core/gameStates';
import { showNightNote } from '@/lobby/home/notes/nightNote';
import { type NightChoice, ORDINARY_NIGHT, pickNightSky } from '@/scenery/sky/nightCalendar';
import { setNight } from '@/scenery/sky/skyNight';
import { EVENT_NIGHTS, NIGHT_KEYS } from '@/scenery/sky/skyThemes';
import { eventNow, eventVisualsShown, onEventsChange, themedEvent } from '@/shell/launch/currentEvent';
import { nightThemeId, onLaunchFlags, switchOn } from '@/shell/launch/launchSwitches';

const LOOK_EVERY_MS = 30_000;

function calendarSky(eventTheme: string): NightChoice {
  if (!switchOn('conquistas')) return ORDINARY_NIGHT;
  const choice = pickNightSky(eventNow(), nightThemeId(), eventTheme);
  // Whoever has switched the events' look off is spared their holidays too.
  const seasonal = choice.why === 'data' && [...EVENT_NIGHTS.values()].some((kind) => kind === choice.kind);
  return seasonal && !eventVisualsShown() ? ORDINARY_NIGHT : choice;
}

export function refreshNightSky({ season, env }: Game): void {
  const eventTheme = themedEvent()?.theme.id ?? '';
  const choice = season.panelSky ?? calendarSky(eventTheme);
  // An event that begins under its own sky takes the note's place.
  showNightNote(choice, eventTheme);
  if (choice.kind === season.night.kind && choice.why === season.night.why) return;
  season.night = choice;
  setNight(env, choice.kind, choice.why === 'painel');
}

/** Before a run is laid out, and after it. */
export function setPanelSky(game: Game, kind: string | null): void {
  const { season } = game;
  const chosen = isOneOf(kind, NIGHT_KEYS) ? kind : null;
  if (chosen === (season.panelSky?.kind ?? null)) return;
  season.panelSky = chosen && { kind: chosen, why: 'painel' };
  refreshNightSky(game);
}

export function bindNightSky(game: Game): void {
  const refreshBetweenRuns = (): void => {
    if (!RUN_STATES.has(game.state)) refreshNightSky(game);
  };
  refreshNightSky(game);
  onLaunchFlags(refreshBetweenRuns);
  onEventsChange(refreshBetweenRuns);
  setInterval(() => document.hidden || refreshBetweenRuns(), LOOK_EVERY_MS);
}
