// A helicopter director with no page and no GPU, and a record of what it told the player. Needs `installCanvas`.
import { Group } from 'three';
import { CameraRig } from '@/player/camera/CameraRig';
import {
  type HeliChipKind,
  type HeliContext,
  HeliDirector,
  type HeliHost,
  type HeliNews,
} from '@/traffic/helicopter/HeliDirector';
import { BlitzRoadblock } from '@/traffic/police/BlitzRoadblock';
import { PoliceChaser } from '@/traffic/police/PoliceChaser';

/**
 * Builds a `HeliDirector` around a world that the test supplies, with every host callback either
 * recording into `told` or doing nothing. The director is not given `context` here: the caller
 * gets both, and can change the context's fields as a run goes on.
 */
type World = HeliHost['world'];
type Extras = 'rig' | 'chase' | 'blitz';

export function heliStage<Given extends Omit<World, Extras> & Partial<Pick<World, Extras>>>(given: Given) {
  const { rig = new CameraRig(16 / 9), chase = new PoliceChaser(), blitz = new BlitzRoadblock() } = given;
  // This writes into `given` itself, so the caller's own object gains the defaults and `world` is
  // that same object.
  const world = Object.assign(given, { rig, chase, blitz });
  const told = { news: [] as HeliNews[], chip: null as HeliChipKind | null, levels: [0, 0, 0] };
  const context: HeliContext = {
    stage: 'running',
    allowed: true,
    tunnel: 0,
    nearMisses: 0,
    menuSound: 0.2,
    lite: false,
    others: null,
  };
  const director = new HeliDirector({
    world,
    scene: new Group(),
    prepare: async () => {},
    announce: (news) => told.news.push(news),
    showChip(kind) {
      told.chip = kind;
    },
    sound(slot, sound) {
      // Only the latest level of a slot is kept, and no sound counts as 0, whereas `news` grows
      // with each announcement.
      told.levels[slot] = sound?.level ?? 0;
    },
    shake: () => {},
  });
  return { world, director, context, told };
}
