/** The button on the results of an online race that keeps the race as a replay. It loads when the first race is over. */
import { elById, setShown } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import type { RankedMatch } from '@/group/ranked/rankedRecords';
import { showToast } from '@/hud/race/Notices';
import { tr } from '@/shell/text/texts';
import { encodeReplay } from './file/replayCodec';
import { replaceReplay, replaySettings, saveReplay } from './file/replayStore';
import type { ReplayHeader } from './file/replayTypes';
import { recordedData } from './ReplayRecorder';
import { prunedText } from './screen/replayTexts';

export async function offerToSave(game: Game): Promise<void> {
  const { recGen } = game.replay.race;
  await game.screens.results.warm();
  if (!game.screens.results.ready || game.replay.race.recGen !== recGen) return;
  setShown(recButton(game), true);
  paintButton(game);
  if (replaySettings().auto) await recSave(game);
}

function recButton(game: Game): HTMLElement {
  const made = document.getElementById('mpr-replay');
  if (made) return made;
  const menu = elById('mpr-menu');
  const button = mountMarkup(html`<button type="button" class="ghost arrives-late hidden" id="mpr-replay"></button>`);
  menu.before(button);
  button.addEventListener('click', () => {
    if (game.replay.race.recSavedId) game.screens.replays.ui.open();
    else void recSave(game);
  });
  return button;
}

function paintButton({ replay: { race } }: Game): void {
  const button = elById<HTMLButtonElement>('mpr-replay');
  setText(button, tr(race.recSaving ? 'rpl.saving' : race.recSavedId ? 'rpl.saved' : 'rpl.save'));
  button.disabled = race.recSaving;
}

/** Place 0 until it is certain: whoever is out while others drive may still be overtaken. */
function recResult({ online: { match, lastMatch, mpStandings, mpOver } }: Game): ReplayHeader['result'] {
  const race = match ?? lastMatch;
  const of = mpStandings.length || race?.players.length || 0;
  const own = mpStandings.find((entry) => entry.id === race?.id);
  if (!own || !(mpOver || own.finished)) return { place: 0, of, won: false };
  return { place: own.place, of, won: sideWon(race?.rk, mpStandings.at(0)?.id) ?? own.place === 1 };
}

/** In teams, the first over the line wins for all of theirs. Null where nobody drove for a side. */
function sideWon(duel: RankedMatch | undefined, winner = 0): boolean | null {
  const side = duel?.teams.findIndex((ids) => ids.includes(winner)) ?? -1;
  return side < 0 ? null : side === duel?.team;
}

/** A race that could not be stored stays with the recorder, so that the button can be pressed again. */
async function recSave(game: Game): Promise<void> {
  const { race } = game.replay;
  const data = race.recSaving || race.recSavedId ? null : recordedData(race.rec, recResult(game));
  if (!data) return;
  const { recGen } = race;
  const stillShown = () => race.recGen === recGen;
  race.recSaving = true;
  paintButton(game);
  try {
    const { id, pruned } = await saveReplay(await encodeReplay(data), data.header);
    if (stillShown()) race.recSavedId = id;
    if (pruned > 0)
      showToast(game.hud, html`<strong>${tr('rpl.saved').split(' · ')[0]}</strong> · ${prunedText(pruned)}`);
  } catch {
    showToast(game.hud, html`${tr('rpl.saveFail')}`);
  }
  if (!stillShown()) return;
  race.recSaving = false;
  paintButton(game);
  if (data.header.result.place === 0) await addResult(game);
}

/** To the replay of this race, which may have been kept before its result was certain. */
export async function addResult(game: Game): Promise<void> {
  const { rec, recSavedId } = game.replay.race;
  const data = recSavedId && recordedData(rec, recResult(game));
  if (!data || data.header.result.place === 0) return;
  // Without it the replay is as good as before.
  await replaceReplay(recSavedId, await encodeReplay(data), data.header).catch(() => undefined);
}
