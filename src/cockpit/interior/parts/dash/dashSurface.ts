/**
 * The dashboard's shape: a plain profile that rises into a hood over the instruments. Whatever lies on the dashboard
 * asks it for its place, so that it fits every car.
 */
import { Vector3 } from 'three';
import { clamp, lerp, smoothstep } from '@/base/maths';
import { type CabinFrame, windscreenYAt } from '@/cars/cabin/cabinFrame';
import { curvePoints } from '../../../cabinShapes';
import type { DetailCounts } from '../../interiorContext';

/** The top, the face under its rear edge, and the knee panel. */
export type DashBand = 0 | 1 | 2;

type ProfilePoint = readonly [z: number, y: number];
type Profile = readonly [top: ProfilePoint[], face: ProfilePoint[], lower: ProfilePoint[]];

/** Of a band's share of the profile's points. */
const BAND_SHARES = [0.42, 0.22, 0.36] as const;
/** The top rises from the glass in a corner, which fewer points would turn into a ramp under the speakers. */
const LEAST_POINTS = [9, 3, 4] as const;
/** Below the glass, so that nothing touches it. */
const GLASS_GAP_M = 0.014;
/** The hood's flanks, from the driver's centre line. */
const HOOD = { fullM: 0.15, endM: 0.22, sharpM: 0.012 } as const;
const OVERLAP_M = 0.01;

export interface DashSurface {
  /** Where the surface is cut across, from left to right. */
  readonly stations: readonly number[];
  /** 1 over the instruments, 0 beside them. */
  hoodAt(x: number): number;
  /** `u` runs along the band's profile, from 0 to 1. */
  dashPoint(band: DashBand, u: number, x: number): Vector3;
  rowsOf(band: DashBand): Vector3[][];
}

function profiles(layout: CabinFrame): { plain: Profile; hood: Profile } {
  const { wsBase, glassBase, skinY, glassY, dashRearZ: zR, dashTopY: yD, dashLowY: yL, cluster } = layout;
  const under = (z: number, y: number): ProfilePoint => [z, Math.min(y, windscreenYAt(layout, z) - GLASS_GAP_M)];
  const zG = Math.max(wsBase.z, glassBase.z);
  const atGlass: ProfilePoint[] = [
    [zG - 0.04, Math.min(skinY(zG - 0.04), glassBase.y) - 0.008],
    [zG + 0.012, glassY(zG + 0.012) + 0.02],
  ];
  const glassFoot = windscreenYAt(layout, zG) - 0.03;
  const knee: ProfilePoint[] = [
    [zR + 0.075, yL + 0.04],
    [zR + 0.09, yL],
    [zR + 0.03, yL - 0.035],
    [wsBase.z + 0.3, yL - 0.06],
  ];
  const plain: Profile = [
    [
      ...atGlass,
      under(lerp(zG, zR, 0.3), Math.max(yD - 0.004, glassFoot)),
      under(lerp(zG, zR, 0.62), yD + 0.006),
      under(zR - 0.05, yD + 0.01),
      [zR - 0.016, yD + 0.002],
      [zR - 0.002, yD - 0.018],
      [zR - 0.004, yD - 0.036],
      [zR - 0.018, yD - 0.05],
      [zR - 0.034, yD - 0.054],
    ],
    [
      [zR - 0.034, yD - 0.066],
      [zR - 0.028, yD - 0.1],
      [zR - 0.016, yD - 0.145],
      [zR + 0.006, yD - 0.19],
    ],
    [[zR + 0.006, yD - 0.19], [zR + 0.03, yD - 0.2], ...knee],
  ];

  const { y: yC, z: zC } = cluster.c;
  const [top, bottom] = [yC + cluster.h / 2, yC - cluster.h / 2];
  const zH = zC - 0.065;
  const hood: Profile = [
    [
      ...atGlass,
      under(lerp(zG, zH, 0.35), Math.max(yD - 0.008, glassFoot)),
      under(lerp(zG, zH, 0.72), yD - 0.001),
      under(zH, yD + 0.002),
      [zC - 0.048, yD - 0.012],
      [zC - 0.032, top + 0.02],
    ],
    [
      [zC - 0.032, top + 0.02],
      [zC - 0.027, yC + 0.2 * cluster.h],
      [zC - 0.024, bottom + 0.1 * cluster.h],
      [zC + 0.03, bottom - 0.025],
    ],
    [[zC + 0.03, bottom - 0.025], [zC + 0.04, bottom - 0.03], ...knee],
  ];
  return { plain, hood };
}

export function dashSurface(layout: CabinFrame, { across, prof }: DetailCounts): DashSurface {
  const { half, halfZ, driverX } = layout;
  const { plain, hood } = profiles(layout);
  const smooth = (profile: Profile) =>
    profile.map((band, i) => {
      const through = band.map(([z, y]) => new Vector3(0, y, z));
      return curvePoints(through, Math.max(LEAST_POINTS[i], Math.round(prof * BAND_SHARES[i])));
    });
  const [plainBands, hoodBands] = [smooth(plain), smooth(hood)];

  const hoodAt = (x: number) => 1 - smoothstep(HOOD.fullM, HOOD.endM, Math.abs(x - driverX));
  const reach = half + OVERLAP_M;
  const flanks = [HOOD.fullM, HOOD.endM].flatMap((offset) =>
    [-1, 1].flatMap((side) => [-1, 1].map((edge) => driverX + side * offset + edge * HOOD.sharpM)),
  );
  const evenly = Array.from({ length: across }, (_, i) => lerp(-reach, reach, i / (across - 1)));
  const stations = [...evenly, ...flanks].sort((a, b) => a - b);
  const hoods = stations.map(hoodAt);

  /** Between two points of the profile, with so much of the hood; narrower where the cabin is. */
  const place = (band: DashBand, point: number, hoodShare: number, x: number): Vector3 => {
    const from = Math.min(Math.floor(point), plainBands[band].length - 2);
    const onProfile = (bands: Vector3[][]) => bands[band][from].clone().lerp(bands[band][from + 1], point - from);
    const spot = onProfile(plainBands).lerp(onProfile(hoodBands), hoodShare);
    return spot.setX(x * Math.min(1, (halfZ(spot.z) + 0.012) / reach));
  };

  return {
    stations,
    hoodAt,
    dashPoint(band, u, x) {
      const right = stations.findIndex((station, i) => i > 0 && x <= station);
      const next = right < 0 ? stations.length - 1 : right;
      const share = clamp((x - stations[next - 1]) / Math.max(1e-9, stations[next] - stations[next - 1]), 0, 1);
      return place(band, u * (plainBands[band].length - 1), lerp(hoods[next - 1], hoods[next], share), x);
    },
    rowsOf: (band) => stations.map((x, i) => plainBands[band].map((_, point) => place(band, point, hoods[i], x))),
  };
}
