// The game's page without the game: its screens stand over a painted road.
import '@/shell/page/pageStyles';
import { elById, setShown } from '@/base/dom/elements';
import { bootMark } from '@/base/perfLog';
import { installLobbyLayout } from '@/lobby/layout/lobbyLayout';
import { installVisClasses } from '@/shell/menu/visClasses';
import { paintNightRoad } from '../../scripts/pictures/nightRoad';

export async function showBarePage(): Promise<void> {
  document.documentElement.classList.remove('booting');
  setShown(elById('boot'), false);
  const canvas = Object.assign(elById<HTMLCanvasElement>('game'), { width: innerWidth, height: innerHeight });
  const brush = canvas.getContext('2d');
  if (brush) paintNightRoad(brush, canvas.width, canvas.height);
  installVisClasses();
  installLobbyLayout();
  // Until then the lobby is not laid out.
  bootMark('menu');
  // A lazy picture that is hidden never loads.
  await Promise.all([...document.images].filter(({ loading }) => loading !== 'lazy').map((image) => image.decode()));
}
