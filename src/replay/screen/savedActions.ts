/** What can be done with the replay that is on screen, besides watching it. Each ends when its viewing does. */
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { askToConfirm } from '@/shell/menu/confirmDialog';
import { tr } from '@/shell/text/texts';
import { deleteReplays, MEGABYTE } from '../file/replayStore';
import { seek } from '../ReplayPlayer';
import type { SavedViewing } from '../savedReplay';
import type { ReplayControls } from './ReplayControls';
import { deliverFile } from './replayFiles';
import { replayFileName } from './replayTexts';
import { CanvasVideo, extensionOf, VIDEO_BPS, videoType } from './replayVideo';

const MB_PER_MINUTE = Math.round((VIDEO_BPS * 60) / 8 / MEGABYTE);

export async function savedDelete(game: Game, viewing: SavedViewing): Promise<void> {
  if (!(await askToConfirm(tr('rpl.deleteAsk')))) return;
  await deleteReplays([viewing.meta.id]).catch(() => null);
  if (game.replay.saved === viewing) viewing.exit();
}

/** Plays the whole race, in real time, and films it. */
export async function savedVideo(game: Game, viewing: SavedViewing, controls: ReplayControls): Promise<void> {
  const type = videoType();
  if (!type || viewing.video) return;
  const { sr } = viewing;
  const total = Math.max(1, Math.round((MB_PER_MINUTE * sr.duration) / 60));
  const agreed = await askToConfirm(tr('rpl.videoAsk', { mb: MB_PER_MINUTE, total }));
  if (!agreed || game.replay.saved !== viewing || viewing.video) return;

  const video = new CanvasVideo(type);
  seek(sr, sr.start);
  sr.speed = 1;
  sr.paused = false;
  if (!video.start(game.canvas)) {
    showToast(game.hud, tr('rpl.videoFail'));
    return;
  }
  viewing.video = video;
  controls.setRecording(true);
}

/** At the end of the replay, or when the player has seen enough. */
export async function savedVideoEnd(game: Game, viewing: SavedViewing, controls: ReplayControls): Promise<void> {
  const { video, sr, meta } = viewing;
  if (!video) return;
  viewing.video = null;
  sr.paused = true;
  controls.setRecording(false);
  const film = await video.stop();
  if (!film) showToast(game.hud, tr('rpl.videoFail'));
  if (!film || game.replay.saved !== viewing) return;
  const file = new File([film], replayFileName(meta, extensionOf(film.type)), { type: film.type });
  // Sharing needs a tap of its own: the one that began the film is long past.
  controls.chip(`${tr('rpl.videoDone')} · ${tr('rpl.share')}`, async () => {
    const outcome = await deliverFile(file);
    if (outcome === 'taken') controls.chip(null);
    else if (outcome === 'refused') showToast(game.hud, tr('rpl.videoFail'));
  });
}
