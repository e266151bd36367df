// The siege in the whole game: when it comes, and that it leaves nothing behind.
import { type Group, Points } from 'three';
import { beforeAll, expect, test } from 'vitest';
import { toMenu } from '@/flow/run/returnToMenu';
import { closeGarage, openGarage } from '@/garage/garageEntry';
import { BEND_UNIFORMS } from '@/render/bend/worldBend';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import type { Settings } from '@/shell/settings/settings';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';

const headless = useHeadlessGame();
// It is downloaded in real time, which the game's clock would outrun.
beforeAll(() => import('./siege/SiegeStage'));

const choose = (scene: Settings['lobbyScene']) => headless().game.commands.applySetting('lobbyScene', scene);

/** All that a scene behind the menu may have changed. */
function sight() {
  const { scene, env, player, rig, traffic, sound, world } = headless().game;
  const { hemi, moonLight, fog } = env;
  const { lights } = player;
  // The cars of ordinary traffic, whether driving or still warming up. Whatever else is in the
  // traffic group counts as police below. An empty slot adds only `undefined`, which matches no
  // child.
  const ordinary = new Set([...traffic.cars, traffic.warming].map((car) => car?.build.group));
  // Colours are taken as numbers and objects by their ids, so these entries keep what was true at
  // this moment, even after the game has moved on.
  return {
    // Sparks and dust may fly at any time.
    shown: scene.children.filter((child) => child.visible && !(child instanceof Points)).map(({ id }) => id),
    road: [...world.chunks.values()].some(({ group }) => group.visible),
    night: [hemi.intensity, hemi.color.getHex(), moonLight.intensity, fog.density],
    reflected: [scene.environmentIntensity, scene.environmentRotation.y],
    car: [player.root.rotation.y, player.visual.visible, lights.lobbyGlare, lights.lightsOff, lights.spot.visible],
    police: traffic.group.children.filter((car) => !ordinary.has(car as Group)).length,
    siren: sound.siren.level,
    override: rig.override,
    bends: BEND_UNIFORMS.uBendX.value.some((x) => x !== 0),
  };
}

/** The ways out of the lobby, and back. */
const PLACES = {
  async garage() {
    const { game, clock } = headless();
    await clock.runUntil(openGarage(game));
    await headless().advance(1);
    // Taken while the garage is still open: the visit itself ends on the way back to the lobby,
    // where the chosen scene may take over again.
    const seen = sight();
    closeGarage(game);
    return seen;
  },
  async race() {
    const { game } = headless();
    game.commands.startMode('classic');
    // The command only starts the race. A look before the state is `running` could catch the
    // change halfway.
    await headless().until(({ state }) => state === 'running');
    const seen = sight();
    toMenu(game);
    return seen;
  },
} as const;

test.each(Object.entries(PLACES))('the %s looks the same after the siege as after the film', async (_, visit) => {
  choose('chase');
  // The film must really be showing before the visit, as what is seen after it is the measure for
  // the siege.
  await headless().until(({ cine }) => cine.active);
  const afterFilm = await visit();
  choose('cerco');
  await headless().until(({ siege }) => siege.cercoOn);
  await headless().advance(2);
  // Proves that the siege did hide the road and bring its two police cars. Without this, the
  // comparison below would also pass if the scene had changed nothing.
  expect(sight()).toMatchObject({ road: false, police: 2, bends: false });
  const afterSiege = await visit();
  // What other features have added or removed meanwhile, at their own pace, says nothing of the siege.
  const stillThere = new Set(headless().game.scene.children.map(({ id }) => id));
  // Both lists are cut down to what they can share. If the film's visit showed 1, 2 and 3, then 3
  // was removed and 4 added, both sides become 1 and 2. Had the siege left 2 hidden but in the
  // scene, only 1 would remain on its side, and the test fails.
  const wasShown = afterFilm.shown.filter((id) => stillThere.has(id));
  const shown = afterSiege.shown.filter((id) => afterFilm.shown.includes(id));
  expect({ ...afterSiege, shown }).toEqual({ ...afterFilm, shown: wasShown });
  // The setting is still `cerco`, so the way back from the visit has to bring the siege again.
  await headless().until(({ siege }) => siege.cercoOn);
});

test('another quality brings another siege, and a scene that comes too late is thrown away', async () => {
  const { game } = headless();
  choose('cerco');
  await headless().until(({ siege }) => siege.cercoOn);
  const first = game.siege.cerco;
  game.commands.applySetting('quality', 'medium');
  // The old siege may still be on just after the change, so `cercoOn` alone could be true too
  // early. Only a different object shows that the new one has come.
  await headless().until(({ siege }) => siege.cercoOn && siege.cerco !== first);
  // The first siege is out of the scene graph, and there are two police cars rather than four, so
  // its cars went with it.
  expect([first?.tier, game.siege.cerco?.tier, first?.scene.root.parent, sight().police]).toEqual([
    'low',
    'mid',
    null,
    2,
  ]);

  game.commands.applySetting('quality', 'low');
  // The choice has to fall in the middle of loading; made earlier or later, it wouldn't test a
  // scene that arrives unwanted.
  await headless().until(({ siege }) => siege.cercoLoading);
  choose('chase');
  await headless().until(({ siege }) => !siege.cercoLoading);
  expect([game.siege.cerco, sight().police]).toEqual([null, 0]);
  await headless().until(({ cine }) => cine.active);
});

test('a picture that rests beside a panel is made anew when the panel has come', async () => {
  const { game } = headless();
  choose('cerco');
  await headless().until(({ siege }) => siege.cercoOn);
  const { freeArea } = game.siege.cerco ?? {};
  let free = { cx: 0.5, cy: 0.5, w: 1, h: 1 };
  // Replaces the measuring on the live object, so that the test decides how much room the panel
  // leaves. The function reads `free` anew at each call, which is why assigning a new value
  // further down is enough.
  Object.assign(freeArea ?? {}, { measure: (out: typeof free) => Object.assign(out, free) });
  const draws = async () => {
    const before = game.renderer.drawn;
    await headless().play(2);
    return game.renderer.drawn - before;
  };
  game.commands.openOnline();
  // This count is dropped: opening the panel may still cause draws, and only the stretch after it
  // has to be still.
  await draws();
  // The entries are evaluated in order, so the area is read after the two units of play have
  // passed. The same goes for the check after the move, where exactly one new picture is expected.
  expect([await draws(), freeArea?.area.cx]).toEqual([0, 0.5]);
  free = { ...free, cx: 0.25 };
  expect([await draws(), freeArea?.area.cx]).toEqual([1, 0.25]);
  toMenu(game);
});

test('the lobby chooses by quality, in turn, or as the server allows', async () => {
  const { game, backEnd } = headless();
  // The pick is read straight after a return to the menu, because that is when the lobby takes its
  // turn.
  const pickedOnReturn = () => {
    toMenu(game);
    return game.siege.lobbyPick;
  };
  choose('auto');
  // Has to be read before the quality is raised, and expects the game to be on low at this point.
  const onLow = pickedOnReturn();
  game.commands.applySetting('quality', 'medium');
  expect([onLow, pickedOnReturn()]).toEqual(['cerco', 'chase']);
  choose('alt');
  // The first entry is read without a return and is still `chase`. Each call then goes back to the
  // menu once and gets the other scene, so the order of the entries is part of the test.
  expect([game.siege.lobbyPick, pickedOnReturn(), pickedOnReturn(), pickedOnReturn()]).toEqual([
    'chase',
    'cerco',
    'chase',
    'cerco',
  ]);
  // The last turn gave `cerco`, so both the pick and the siege itself have something to lose here.
  // The switch reaches the game through `fetchLaunch`, with no return to the menu in between.
  backEnd.setSwitch('cerco', false);
  await fetchLaunch();
  expect([game.siege.lobbyPick, game.siege.cerco]).toEqual(['chase', null]);
});
