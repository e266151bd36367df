// A saved replay in the viewer. The game boots once, and each picture seeks to its moment.
import { encodeReplay } from '@/replay/file/replayCodec';
import { listReplays, saveReplay } from '@/replay/file/replayStore';
import type { ReplayMode } from '@/replay/file/replayTypes';
import { CAM_MODES, type CamMode, CINEMA_SHOTS } from '@/replay/playerCameras';
import { seek } from '@/replay/ReplayPlayer';
import { watchSaved } from '@/replay/savedReplay';
import type { Drive } from '../../game/Drive';
import { gameScene } from '../../game/gameScene';
import { madeRace } from '../../game/madeRace';
import type { SceneParams } from '../../scene';

/**
 * A generated race is encoded, saved and opened in the viewer once. Each picture then seeks in it,
 * sets the camera, lets it run for a moment and draws it paused. The player `sr` is shared by the
 * pictures, so time, camera and pause are set anew each time.
 */
const SETTLES_S = 1;

async function openViewer(drive: Drive, params: SceneParams): Promise<void> {
  const mode = params.text<ReplayMode>('mode', 'survival');
  const header = { seed: params.number('road', 20261014), bm: params.number('bm', 0), mode };
  const data = madeRace({ seconds: params.number('length', 60), header: { ...header, wdo: params.number('wdo', 48) } });
  await saveReplay(await encodeReplay(data), data.header);
  // The save has to be finished first, so that the list has an entry to take.
  const [meta] = await listReplays();
  await watchSaved(drive.game, data, meta);
}

export default gameScene({
  about: 'A saved replay: t (seconds into it), cam (chase, opp, cine, drone, free), shot (0 to 4), bm, road, wdo, tier',
  prepare: openViewer,
  async show(drive, params) {
    const { saved } = drive.game.replay;
    if (!saved) throw new Error('No replay is being watched.');
    const { sr } = saved;
    const cam = params.text<CamMode>('cam', 'chase');
    // `t` counts from the start of the recording: with a start of 5, t 20 seeks to 25.
    seek(sr, sr.start + params.number('t', 20));
    Object.assign(sr.cams, { cam, shotIdx: params.number('shot', 0), shotT: 0 });
    // The last picture left the player paused, and the settling second needs it running.
    sr.paused = false;
    await drive.advance(SETTLES_S);
    sr.paused = true;
    await drive.draw();
    const { worldDistance, renderer } = drive.game;
    // For cine this is the entry of CINEMA_SHOTS at the current index. For the others it is the
    // camera's position in CAM_MODES, or -1 if it isn't listed.
    const shot = cam === 'cine' ? CINEMA_SHOTS[sr.cams.shotIdx] : CAM_MODES.indexOf(cam);
    return { cam, shot, distance: Math.round(worldDistance), calls: renderer.frameInfo.calls };
  },
});
