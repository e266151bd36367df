// How far the coming improvements are. The game brings their texts itself, for when this server cannot be reached.
import { ROADMAP_ITEMS, type RoadmapItem } from '@/progress/roadmap/roadmapItems';

/** Those that have moved on since that list was made. */
const NOW: Readonly<Record<string, RoadmapItem['status']>> = {
  camera: 'chegou',
  vento: 'chegou',
  transito: 'chegou',
  espectador: 'chegou',
  helicoptero: 'chegou',
  'vagas-extras': 'chegou',
  containers: 'chegou',
  'drift-real': 'chegou',
};

/** What is still being made comes first. */
export function roadmapNow(): RoadmapItem[] {
  const items = ROADMAP_ITEMS.map((item) => ({ ...item, status: NOW[item.id] ?? item.status }));
  return items.sort((a, b) => Number(a.status === 'chegou') - Number(b.status === 'chegou'));
}
