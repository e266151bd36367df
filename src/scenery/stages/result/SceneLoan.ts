/**
 * The game's scene, car and fog while the summary's backdrop has them. All that is changed here is noted first, and
 * put back by `giveBack`.
 */
import { Color, FogExp2, Light, type Object3D, PointLight, type Scene, SpotLight } from 'three';
import { flattenWorld } from '@/render/bend/worldBend';
import { holdsLight } from '@/render/warmup/sceneWalks';

export interface PosedCar {
  root: Object3D;
  /** The parent of the car's model. */
  visual: Object3D;
}

type CarLamp = SpotLight | PointLight;

const AIR = { fog: 0x0b0d15, density: 0.0035, background: 0x05060a } as const;
/** The headlight becomes the lamp over the car and its other lights a fill, in the car's own frame. */
const LAMPS = {
  reachM: 9,
  overhead: { at: [0, 4.4, 0.3], aim: [0, 0, -0.3], cone: 0.75, colour: 0xe9f0ff, power: 16, onDarkPaint: 34 },
  fill: { at: [0.6, 2.4, 3.6], colour: 0xcfdcff, power: 26, onDarkPaint: 55 },
} as const;

/** Lights stay, and so does what they hang on: with one light fewer every shader would be compiled again. */
function hideable(parent: Object3D, keep: readonly Object3D[]): Object3D[] {
  return parent.children.flatMap((child) => {
    if (keep.includes(child) || child instanceof Light) return [];
    return holdsLight(child) ? hideable(child, keep) : [child];
  });
}

function park({ position, rotation }: Object3D, yaw: number): void {
  position.set(0, 0, 0);
  rotation.set(0, yaw, 0);
}

export class SceneLoan {
  readonly carLights: CarLamp[];
  private readonly hidden: Object3D[];
  private readonly undo: (() => void)[] = [];

  constructor(
    private readonly scene: Scene,
    keep: readonly Object3D[],
    private readonly car: PosedCar,
    readonly dark: boolean,
  ) {
    this.hidden = hideable(scene, keep);
    this.carLights = car.root.children.filter(
      (child): child is CarLamp => child.visible && (child instanceof SpotLight || child instanceof PointLight),
    );
    for (const object of this.hidden) this.noteFields(object, { visible: object.visible });
    for (const lamp of this.carLights) this.noteLamp(lamp);
    this.noteAir();
    for (const { position, rotation } of [car.root, car.visual]) {
      this.noteValue(position);
      this.noteValue(rotation);
    }
    this.hold();
  }

  /** Every step, after the world's: the road, the sky and the car go on setting their own values. */
  hold(): void {
    const { hidden, carLights, scene } = this;
    for (let i = 0; i < hidden.length; i++) hidden[i].visible = false;
    for (let i = 0; i < carLights.length; i++) this.aimLamp(carLights[i]);
    park(this.car.root, Math.PI);
    park(this.car.visual, 0);
    flattenWorld();
    if (!(scene.fog instanceof FogExp2)) return;
    scene.fog.color.setHex(AIR.fog);
    scene.fog.density = AIR.density;
    if (scene.background instanceof Color) scene.background.setHex(AIR.background);
  }

  giveBack(): void {
    for (const restore of this.undo.splice(0)) restore();
  }

  private aimLamp(lamp: CarLamp): void {
    const role = lamp instanceof SpotLight ? LAMPS.overhead : LAMPS.fill;
    lamp.position.fromArray(role.at);
    lamp.color.setHex(role.colour);
    lamp.intensity = this.dark ? role.onDarkPaint : role.power;
    lamp.distance = LAMPS.reachM;
    if (!(lamp instanceof SpotLight)) return;
    lamp.target.position.fromArray(LAMPS.overhead.aim);
    lamp.angle = LAMPS.overhead.cone;
    lamp.penumbra = 1;
  }

  private noteLamp(lamp: CarLamp): void {
    this.noteValue(lamp.position);
    this.noteValue(lamp.color);
    this.noteFields(lamp, { intensity: lamp.intensity, distance: lamp.distance });
    if (!(lamp instanceof SpotLight)) return;
    this.noteValue(lamp.target.position);
    this.noteFields(lamp, { angle: lamp.angle, penumbra: lamp.penumbra });
  }

  private noteAir(): void {
    const { fog, background } = this.scene;
    if (!(fog instanceof FogExp2)) return;
    this.noteValue(fog.color);
    this.noteFields(fog, { density: fog.density });
    if (background instanceof Color) this.noteValue(background);
  }

  private noteValue<Value extends { clone(): Value; copy(from: Value): unknown }>(value: Value): void {
    const before = value.clone();
    this.undo.push(() => value.copy(before));
  }

  private noteFields<Owner extends object>(owner: Owner, before: Partial<Owner>): void {
    this.undo.push(() => Object.assign(owner, before));
  }
}
