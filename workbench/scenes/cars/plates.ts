/*
 * Draws a table of licence plates in one still picture, with a row for each plate style and a
 * column for each of three texts. The plates share one flat geometry and differ in the material
 * that acquirePlate gives for their text and style. They hang below y = 0 in the plate's own
 * units, and an orthographic camera frames the full width of the table once the fonts are ready.
 */
import '@/shell/page/pageStyles';
import { AmbientLight, Color, Mesh, OrthographicCamera, PlaneGeometry, Scene as Stage } from 'three';
import { cleanPlateText, PLATE_STYLES } from '@/cars/look/plateText';
import { acquirePlate, PLATE_H, PLATE_W, plateFontsReady } from '@/cars/paint/licencePlate';
import type { Scene } from '../../scene';
import { plainRenderer } from '../../stage';

const CELL = { width: PLATE_W + 32, height: PLATE_H + 24 } as const;
const WIDEST_TEXT = 'WMWMWMW';

export default {
  about: 'The licence plate in every style: blank, with a text, and with the widest one: text',
  async show(params) {
    const texts = ['', cleanPlateText(params.text('text', 'RIO 2A1')), WIDEST_TEXT];
    const stage = new Stage().add(new AmbientLight(0xffffff, Math.PI));
    stage.background = new Color(0x26292a);
    const geometry = new PlaneGeometry(PLATE_W, PLATE_H);
    for (const [row, style] of PLATE_STYLES.entries()) {
      for (const [column, text] of texts.entries()) {
        const plate = new Mesh(geometry, acquirePlate(text, style.id).material);
        plate.position.set((column + 0.5) * CELL.width, -(row + 0.5) * CELL.height, -1);
        stage.add(plate);
      }
    }
    // The plates were made before the font came, as in the game: this shows that they correct themselves.
    await plateFontsReady();
    const width = texts.length * CELL.width;
    // The bottom edge follows the window's shape, so a unit is equally long on both axes and the
    // plates are not stretched. Rows below that edge are cut off.
    plainRenderer().render(stage, new OrthographicCamera(0, width, 0, (-width * innerHeight) / innerWidth));
  },
} satisfies Scene;
