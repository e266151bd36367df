/** The way into the three hand-shaped stretches: the descent, the deep tunnel and the cable-stayed bridge. */
import type { Material } from 'three';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { gantryMaterials } from '@/road/signs/speedGantry';
import { kitMaterialList } from '@/scenery/kit/kitMaterials';
import { decorateBridge } from './bridge/cableBridge';
import { decorateDescida } from './descent/descent';
import { bridgeKit, downhillKit } from './stretchKits';
import { selectB3Layer } from './stretchLayers';
import { decorateB3Road, slowPaint, stainMaterials } from './stretchMarks';
import { decorateTunnel } from './tunnel/deepTunnel';
import { tunnelKitMaterialList } from './tunnel/tunnelKit';

/** Records the road half of a chunk, or one section of its scenery. */
export function decorateSpecialStretch(piece: PieceContext): void {
  decorateB3Road(piece);
  if (piece.c.biome === 'descida') decorateDescida(piece);
  else if (piece.c.biome === 'tunel') decorateTunnel(piece);
  else decorateBridge(piece);
  selectB3Layer(piece, 0);
}

/** Every material that only these stretches use, for the shader warm-up. */
export function specialStretchMaterials(): Material[] {
  return [
    ...kitMaterialList(downhillKit()),
    ...tunnelKitMaterialList(),
    ...kitMaterialList(bridgeKit()),
    ...kitMaterialList(stainMaterials()),
    slowPaint(),
    ...gantryMaterials(),
  ];
}
