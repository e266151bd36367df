// A scene of the real game that boots it once, and runs it on from picture to picture.
import type { Scene, SceneParams } from '../scene';
import { Drive } from './Drive';

interface GameScene<Report> extends Pick<Scene, 'about'> {
  /** Brings the game to where every picture starts from, such as into a race. */
  prepare?(drive: Drive, params: SceneParams): Promise<void>;
  show(drive: Drive, params: SceneParams): Promise<Report>;
}

export function gameScene<Report>({ about, prepare, show }: GameScene<Report>) {
  let ready: Promise<Drive> | undefined;

  async function boot(params: SceneParams): Promise<Drive> {
    const drive = await Drive.boot(params);
    await prepare?.(drive, params);
    return drive;
  }

  return {
    about,
    reusable: true,
    async show(params: SceneParams): Promise<Report> {
      ready ??= boot(params);
      return show(await ready, params);
    },
  } satisfies Scene;
}
