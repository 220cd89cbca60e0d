/*
 * Decides whether a session may learn transfer prices, and otherwise leaves the four price fields
 * out of what it is told.
 */
import { Features } from '../src/core/Features';
import { Generals } from '../src/core/Generals';
import { without } from './billList';
import { shopParam } from './params';
import { may, maySee } from './rights';
import type { Form, Session } from './session';

export function maySeeTransferPrices(session: Session) {
  // This setting opens prices by itself; with any other value, both the transfer right and one of
  // two further conditions are needed.
  if (shopParam('inv_move_price_view_by_price_auth', session) === '1') return true;
  return (
    may(Features.transferOut.showAndEditTransferPrice, session) &&
    (maySee(Generals.purprice, session) || shopParam('movesumprice', session) !== '0')
  );
}

const PRICES = ['totalMoney', 'price', 'money', 'realPrice'];

/** What may be told about the worth of a transfer or of its lines. */
export const openFields = (fields: Form, session: Session) =>
  maySeeTransferPrices(session) ? fields : without(fields, PRICES);
