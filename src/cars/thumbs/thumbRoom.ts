/** What a pictured car mirrors: a grey room with a few soft lights. Dim walls leave the paint its own colour. */
import { BackSide, BoxGeometry, Color, Mesh, MeshBasicMaterial, PlaneGeometry, Scene } from 'three';

const WALLS = { sizeM: 30, brightness: 0.08 } as const;
/** Overhead, along both flanks, and behind the camera. */
const SOFT_BOXES = [
  { width: 7, height: 12, at: [0, 10, 0], brightness: 1.7 },
  { width: 18, height: 2, at: [11, 3, 2], brightness: 2.4 },
  { width: 18, height: 2, at: [-11, 3.5, 0], brightness: 1.4 },
  { width: 9, height: 3, at: [-2, 3, -11], brightness: 1.6 },
] as const;

function glowing(brightness: number): MeshBasicMaterial {
  return new MeshBasicMaterial({ color: new Color().setScalar(brightness) });
}

export function thumbRoom(): Scene {
  const walls = new Mesh(new BoxGeometry(WALLS.sizeM, WALLS.sizeM, WALLS.sizeM), glowing(WALLS.brightness));
  walls.material.side = BackSide;
  const room = new Scene().add(walls);
  for (const { width, height, at, brightness } of SOFT_BOXES) {
    const box = new Mesh(new PlaneGeometry(width, height), glowing(brightness));
    box.position.fromArray(at);
    box.lookAt(0, 0, 0);
    room.add(box);
  }
  return room;
}
