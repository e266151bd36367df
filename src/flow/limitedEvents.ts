/** Joins the limited events to the game: their screen, the scene that they dress, the runs, and the links to them. */
import { awaitLobby } from '@/core/awaitLobby';
import type { Game } from '@/core/Game';
import { refreshEventScene } from '@/core/run/eventScene';
import { tintRim } from '@/garage/showroom/ShowroomLamps';
import { showToast } from '@/hud/race/Notices';
import { refreshEvents, startEventsClient } from '@/progress/events/eventsClient';
import { currentEvent, eventState, onEventsChange, themedEvent } from '@/shell/launch/currentEvent';
import { fmtDayMonth } from '@/shell/text/formats';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';

registerTexts({
  'evento.linkSoon': '{name} começa em {date}.',
  'evento.missionReady': '<strong>Missão do evento pronta:</strong> {name} · resgate na faixa do evento',
});

/** One run may complete many; the banner counts them all. */
const MISSIONS_TOLD = 3;

export function bindEvents(game: Game): void {
  onEventsChange(() => followEvent(game));
  followEvent(game);
  startEventsClient(game.events);
}

function followEvent(game: Game): void {
  tintRim(game.garage.lamps, themedEvent()?.theme.glow);
  refreshEventScene(game);
  if (currentEvent() || eventState()?.leftover) void game.screens.events.warm();
}

/** A run has completed these; their prizes wait in the event's panel. */
export function tellEventMissions({ hud, events }: Game, missions: readonly string[]): void {
  for (const name of missions.slice(0, MISSIONS_TOLD)) showToast(hud, trHtml('evento.missionReady', { name }));
  if (missions.length > 0) void refreshEvents(events);
}

export async function openLinkedEvent(game: Game, theme: string): Promise<void> {
  if (!(await awaitLobby(game, () => eventState() !== null))) return;
  const next = eventState()?.next;
  if (currentEvent()?.theme.id === theme) void game.screens.events.ui.open();
  else if (next?.id.startsWith(`${theme}-`)) {
    showToast(game.hud, tr('evento.linkSoon', { name: next.name, date: fmtDayMonth(next.start) }));
  }
}
