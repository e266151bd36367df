// The coin and the gem. Both are 0.26 across and face +z; they fly into the wallet, burst out of prizes and lie in piles.
import { BufferGeometry, ExtrudeGeometry, Vector3 } from 'three';
import { type Finish, Model, SURFACES } from '../bench/Model';
import { facing, type Outline, shapeOf, turned } from '../bench/shapes';

const RADIUS = 0.13;
/** Little metal: over the page there is hardly anything for it to mirror. */
const GOLD = { surface: [0.36, 0.12, 7] } as const;
const GEM = { surface: SURFACES.gem };

/** In radii: the table, the corners between it and the girdle, the girdle and the point below. */
const CUT = { table: 0.56, tableY: 0.36, cornerOut: 0.82, cornerY: 0.23, girdle: 0.05, point: -0.92 } as const;
const EIGHTH = Math.PI / 4;

const sized = (profile: Outline) => profile.map(([out, up]) => [out * RADIUS, up * RADIUS] as const);

/** The curve marker's arrow, struck through the coin so that it stands out on both sides. */
function chevron(leftAt: number): BufferGeometry {
  // biome-ignore format: an outline
  const outline = [[0, -0.42], [0.24, -0.42], [0.52, 0], [0.24, 0.42], [0, 0.42], [0.28, 0]] as const;
  const shape = shapeOf(sized(outline.map(([x, y]) => [x + leftAt, y] as const)));
  const depth = 0.27 * RADIUS;
  return new ExtrudeGeometry(shape, { depth, bevelEnabled: false }).translate(0, 0, -depth / 2);
}

export function coin(): Model {
  const struck = (profile: Outline) => facing(turned(sized(profile), 20));
  // biome-ignore format: one part of the coin a line
  const parts: [BufferGeometry, Finish['colour']][] = [
    [struck([[0, -0.08], [0.76, -0.08]]), 0xffbe22],
    [struck([[0.76, 0.08], [0, 0.08]]), 0xffbe22],
    [struck([[0.76, -0.08], [0.82, -0.15], [0.95, -0.15], [1, -0.1]]), 0xffe066],
    [struck([[1, 0.1], [0.95, 0.15], [0.82, 0.15], [0.76, 0.08]]), 0xffe066],
    [struck([[1, -0.1], [1, 0.1]]), [0xffc94d, 0xc98a14]],
    [chevron(-0.44), 0xffe6a3],
    [chevron(-0.02), 0xffe6a3],
  ];
  const model = new Model('moeda');
  for (const [shape, colour] of parts) model.add(shape, { ...GOLD, colour });
  return model;
}

const around = (out: number, up: number, eighths: number) =>
  new Vector3(Math.cos(eighths * EIGHTH) * out, up, Math.sin(eighths * EIGHTH) * out).multiplyScalar(RADIUS);

/** Triangles that may be given either way round: the stone bulges, so that they all face away from its middle. */
function facets(corners: readonly Vector3[]): BufferGeometry {
  const outwards: Vector3[] = [];
  for (let first = 0; first < corners.length; first += 3) {
    const [a, b, c] = corners.slice(first, first + 3);
    const normal = b.clone().sub(a).cross(c.clone().sub(a));
    outwards.push(...(normal.dot(a.clone().add(b).add(c)) < 0 ? [a, c, b] : [a, b, c]));
  }
  return new BufferGeometry().setFromPoints(outwards);
}

export function gem(): Model {
  const { table, tableY, cornerOut, cornerY, girdle, point } = CUT;
  const eight = [0, 1, 2, 3, 4, 5, 6, 7];
  const onTable = (n: number) => around(table, tableY, n);
  const corner = (n: number) => around(cornerOut, cornerY, n + 0.5);
  const edge = (n: number, up: number = girdle) => around(1, up, n);
  const top = new Vector3(0, tableY * RADIUS, 0);
  const tip = new Vector3(0, point * RADIUS, 0);
  const halves = eight.flatMap((n) => [n, n + 0.5]);
  return new Model('diamante')
    .add(facets(eight.flatMap((n) => [top, onTable(n), onTable(n + 1)])), { ...GEM, colour: 0xe9fcff })
    .add(facets(eight.flatMap((n) => [onTable(n), onTable(n + 1), corner(n)])), {
      ...GEM,
      colour: [0xb4ecff, 0x8fdcf8],
    })
    .add(facets(eight.flatMap((n) => [onTable(n), corner(n - 1), edge(n), onTable(n), edge(n), corner(n)])), {
      ...GEM,
      colour: [0x6fd0f5, 0xd6f8ff],
    })
    .add(facets(eight.flatMap((n) => [corner(n), edge(n), edge(n + 0.5), corner(n), edge(n + 0.5), edge(n + 1)])), {
      ...GEM,
      colour: [0x9fe6ff, 0x55bde8],
    })
    .add(
      facets(halves.flatMap((n) => [edge(n), edge(n + 0.5), edge(n, 0), edge(n + 0.5), edge(n, 0), edge(n + 0.5, 0)])),
      { ...GEM, colour: 0xe9fcff },
    )
    .add(facets(halves.flatMap((n) => [edge(n, 0), edge(n + 0.5, 0), tip])), {
      ...GEM,
      colour: [0x2f9fd6, 0x86e0ff, 0x56c2ee],
    });
}
