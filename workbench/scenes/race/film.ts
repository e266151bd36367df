// The film of the first run, driven by nobody. The game boots once, and each picture drives on to its shot or lesson.
import { gameScene } from '../../game/gameScene';

const MOST_SECONDS = 400;

async function startFilm(): Promise<void> {
  dispatchEvent(new Event('corvena:tutorial'));
}

export default gameScene({
  about: 'The first run: at (hero, side, pass, rear, a lesson, portal, away, in that order, each with @seconds), tier',
  prepare: startFilm,
  async show(drive, params) {
    const [moment, age = '1'] = params.text('at', 'pass').split('@');
    await drive.until(({ film, onb }) => (film.cinema ? film.take.shot : onb.step) === moment, MOST_SECONDS);
    await drive.advance(Number(age));
    const { calls } = await drive.draw();
    drive.settleAnimations();
    return { distance: Math.round(drive.game.worldDistance), calls };
  },
});
