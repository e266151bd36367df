/** The door to the seasons' decorations, which are loaded only while an event asks for one. */
import type { QualityTier } from '@/render/quality/gfxOptions';
import { CriancasDecor } from './criancas/CriancasDecor';
import { quietly } from './decorTools';
import { HalloweenDecor } from './halloween/HalloweenDecor';
import type { DecorRecord, SeasonDecor } from './SeasonDecor';

/** Answers null for a set that this version of the game does not know. */
export function makeDecor(
  record: DecorRecord,
  quality: QualityTier,
  particleFactor: number,
  noRiders = false,
): SeasonDecor | null {
  return quietly(() => {
    if (record.set === 'halloween') return new HalloweenDecor(quality, record, particleFactor, noRiders);
    return record.set === 'criancas' ? new CriancasDecor(quality, record, particleFactor) : null;
  });
}
