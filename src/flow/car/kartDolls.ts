/** Puts the players' own dolls behind the steering wheels of their karts. The first kart that comes close loads them. */
import { setKartDolls } from '@/cars/build/carriola/KartDriver';
import type { Game } from '@/core/Game';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { switchOn } from '@/shell/launch/launchSwitches';
import { currentAvatar } from '@/social/avatar/AvatarStore';
import { sanitizeAvatar } from '@/social/avatar/avatarRecord';

export function bindKartDolls({ avatar, renderer }: Game): void {
  setKartDolls(async (owner, steering) => {
    if (!switchOn('passageiros')) return null;
    const { makeCarriolaDoll } = await import('@/cockpit/passengers/carriolaDoll');
    const chosen = owner === 'self' ? currentAvatar(avatar) : sanitizeAvatar(owner.av);
    const { avatarVersion } = avatar;
    const doll = makeCarriolaDoll(chosen, steering);
    if (!doll) return null;
    await prepareObject(renderer, doll.root);
    return { ...doll, outdated: () => owner === 'self' && avatar.avatarVersion !== avatarVersion };
  });
}
