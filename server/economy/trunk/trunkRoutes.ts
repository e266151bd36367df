// Installing a piece of the trunk on a car, for good.
import * as v from 'valibot';
import { piecesOn } from '@/cars/owned/lookRights';
import { ownsCar } from '../../garage/lookRights';
import { text } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { route } from '../../http/route';
import { owns } from '../../wallet/items';
import { findPiece, installedPieces, installPiece } from './pieces';

const reason = defineReasons({
  'trunk.noPiece': 'Esta peça não está no seu porta-malas.',
  'trunk.installed': 'Esta peça já está instalada em outro carro.',
  'trunk.notYours': 'Só dá para instalar em um carro que é seu.',
  'trunk.has': 'Este carro já tem essa peça.',
});

export const trunkRoutes = {
  'POST /api/portamalas': route({
    body: v.object({ act: v.literal('install'), id: text(20), car: text(32) }),
    answersUser: true,
    handle({ backEnd, account, body: { id, car } }) {
      // The search is limited to the account's own pieces, so another player's piece gets the same
      // 404 as an unknown id.
      const piece = findPiece(backEnd, account.id, id);
      if (!piece) throw refuse(reason('trunk.noPiece'), { status: 404 });
      // Must come before the next check, which would refuse a repeated request for the same car as
      // already installed.
      if (piece.car === car) return { repeat: true };
      if (piece.car) throw refuse(reason('trunk.installed'), { status: 409 });
      if (!ownsCar(backEnd, account, car)) throw refuse(reason('trunk.notYours'), { status: 403 });
      // An item owned for the whole account rules out every car. A piece rules out just its own:
      // with two of `rim:star5`, the second may go on another car. The piece at hand is on no car
      // yet, so it cannot match itself.
      const hasIt =
        owns(backEnd, account.id, piece.item) ||
        piecesOn(installedPieces(backEnd, account.id), car).includes(piece.item);
      if (hasIt) throw refuse(reason('trunk.has'), { status: 409 });
      installPiece(backEnd, piece, car);
      return { repeat: false };
    },
  }),
};
