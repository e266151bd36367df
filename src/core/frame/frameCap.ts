/** How many frames a second the game aims at: the player's choice, lowered wherever more would only heat the phone. */
import { gfxFpsCap, lobbyFpsCap, ritmoOn } from '@/render/quality/gfxOptions';
import { parallelShaders } from '@/render/warmup/shaderWarmup';
import type { Game } from '../Game';
import { isLite } from '../graphics/GraphicsState';
import { paceTarget } from './framePacing';

const UNCAPPED = 0;
const FPS = { lite: 60, lowMenu: 30, microMenu: 20, firstCarLoading: 5 } as const;

/** Sets the gate's target and the display period that it counts in. */
export function aimFrameGate(game: Game): void {
  const { gate, rt, vsync } = game.loop;
  const deviceFps = deviceCap(game);
  const atRest = game.state === 'menu' && !game.online.match && !game.graphics.device.bench;
  const lobbyFps = atRest ? lobbyFpsCap() : UNCAPPED;
  gate.lobbyCap = lobbyFps !== UNCAPPED && (deviceFps === UNCAPPED || lobbyFps <= deviceFps);
  game.loop.cap = gate.lobbyCap ? lobbyFps : deviceFps;

  const capMs = game.loop.cap === UNCAPPED ? 0 : 1000 / game.loop.cap;
  const lockedMs = ritmoOn() ? paceTarget(rt, capMs) : 0;
  gate.locked = lockedMs > 0;
  gate.targetMs = gate.locked ? lockedMs : capMs;
  gate.periodMs = gate.locked ? rt.P : vsync;
}

function deviceCap(game: Game): number {
  const { settings, state, graphics, warm } = game;
  const low = settings.quality === 'low';
  const inLobby = state === 'menu' && !game.rig.showroom.on;
  // Where shaders compile on the main thread, the menu all but stops for the first car.
  if (inLobby && !warm.firstCarIn && !parallelShaders(game.renderer)) return FPS.firstCarLoading;
  if (inLobby && graphics.micro) return FPS.microMenu;
  if (inLobby && low) return FPS.lowMenu;
  return raceFpsCap(game);
}

export function raceFpsCap(game: Game): number {
  const chosen = gfxFpsCap();
  return chosen === UNCAPPED && isLite(game) ? FPS.lite : chosen;
}
