// What hangs on the trunk's walls: the key board with its keys, and the lamp. Their backs are at z = 0 and they face −z.
import { type BufferGeometry, TorusGeometry } from 'three';
import { lettering } from '../bench/lettering';
import { finish, Model } from '../bench/Model';
import { block, drum, facing, pipe, plate, rectangle, shapeOf, spread } from '../bench/shapes';

/**
 * Half a turn about y sends x and z to their negatives, so the shapes here can be built facing +z,
 * and lettering still reads the right way, as it would not after mirroring. The own pieces go over
 * first, without the parts, which the loop then adds under their own names.
 */
function turnedRound({ name, pieces, parts }: Model): Model {
  const turn = (shape: BufferGeometry) => shape.rotateY(Math.PI);
  const turned = new Model(name).take(Object.assign(new Model(name), { pieces }), turn);
  for (const part of parts) turned.fixedPart(part.name).take(part, turn);
  return turned;
}

export function keyBoard(): Model {
  const [width, height] = [0.44, 0.15];
  const wood = finish([0x9a6a3c, 0x8a5c32, 0xa27444], 'wood');
  const frame = finish(0x2a2733, 'paint');
  const brass = finish(0xe0b060, 'gold');
  const model = new Model('quadro');
  for (const [n, y] of spread(-0.052, 0.052, 4).entries()) {
    // Planks are 0.426 wide and the rim's opening 0.418, so 0.004 of each end hides behind the
    // rim. Odd planks stand 0.0004 further out.
    model.add(block([width - 0.014, 0.0335, 0.008], [0, y, 0.005 + 0.0004 * (n % 2)], 0.002), wood);
  }
  const rim = shapeOf(rectangle(width, height, 0.012, 2), [rectangle(width - 0.022, height - 0.022, 0.006, 2)]);
  model.add(plate(rim, 0.015, 0.003), frame, [0, 0, 0.015]);
  model.add(lettering('CORVENA', 0.024, [0, 0.043, 0.0106], 1.25), { colour: 0xa566ff });
  for (const x of spread(-0.15, 0.15, 6)) {
    // The path dips from 0.012 to 0.008 and ends at 0.015, so a ring settles in the dip.
    const hook = pipe(
      [
        [x, 0.012, 0.008],
        [x, 0.008, 0.02],
        [x, 0.015, 0.023],
      ],
      0.0018,
      5,
      4,
    );
    model.add(hook, brass);
    model.add(facing(drum(0.005, 0.003, 8, 0.001)), brass, [x, 0.012, 0.0105]);
  }
  return turnedRound(model);
}

export function key(): Model {
  const steel = finish(0xd6dbe4, 'chrome');
  const model = new Model('chave');
  // The hole's top is at −0.006 + 0.0075 − 0.0013 = 0.0002, so the origin lies where the ring
  // rests on its hook.
  model.add(new TorusGeometry(0.0075, 0.0013, 5, 12), steel, [0, -0.006, 0]);
  model.add(block([0.006, 0.032, 0.0022], [0, -0.056, 0], 0.0006), steel);
  for (const [y, length] of [
    [-0.052, 0.004],
    [-0.06, 0.006],
    [-0.067, 0.003],
  ]) {
    // Half the length is added so that each tooth starts at the blade's edge, x = 0.003, however
    // long it is.
    model.add(block([length, 0.003, 0.002], [0.003 + length / 2, y, 0], 0.0004), steel);
  }
  const head = shapeOf(rectangle(0.025, 0.031, 0.008, 3), [
    rectangle(0.009, 0.004, 0.0018, 1).map(([x, y]) => [x, y + 0.0105] as const),
  ]);
  model.fixedPart('chave_tint').add(plate(head, 0.0075, 0.0015), finish(0xffffff, 'gloss'), [0, -0.027, 0.00375]);
  model.add(facing(drum(0.0042, 0.001, 10, 0.0003)), finish(0x1c1a26, 'gloss'), [0, -0.031, 0.0042]);
  return turnedRound(model);
}

export function lamp(): Model {
  const shell = finish(0x3a3d47, 'paint');
  const model = new Model('lampada');
  const housing = shapeOf(rectangle(0.11, 0.05, 0.016, 3), [rectangle(0.09, 0.03, 0.01, 2)]);
  model.add(plate(housing, 0.02, 0.004), shell, [0, 0, 0.02]);
  // The pane is 0.001 larger than the opening on each side, which leaves no gap.
  model.add(plate(shapeOf(rectangle(0.092, 0.032, 0.01, 2)), 0.012, 0.003), { colour: 0xffe2b0 }, [0, 0, 0.016]);
  for (const x of [-0.022, 0, 0.022]) model.add(block([0.0025, 0.03, 0.003], [x, 0, 0.018], 0.0008), shell);
  return turnedRound(model);
}
