import { noteFormerSales } from './bill/sold';
import { noteOwnShops } from './core/outside';
import { authorizeFormerLogins } from './core/people/authorizations';
import { joinFormerShops } from './core/people/knownTo';
import { hideFormerSessions } from './core/people/sessions';
import { spellFormerNames } from './core/places/nameLetters';
import {
  copyFile,
  fileVersion,
  noteFileVersion,
  run,
  sumUpAnew,
  tellWritten,
  transaction,
  value,
} from './core/records/db';
import { enrolFormerHolders } from './customer/takeCard';
import { noteFormerUses } from './customer/timesCards';
import { nameOwnersMoney, nameOwnTransfers } from './finance/ownTransfers';
import { nameContractCards } from './finance/wallet';
import { allAccounts } from './login/accounts';
import { endFormerOrders } from './orders/deliveries';
import { giveLevelsThresholds, noteClearedLevels } from './points/formerLevels';
import { followCustomers } from './purchase/meantFor';
import { nameBoundUnits } from './purchase/receipts';
import { noteFormerReturns } from './sale/formerReturns';
import { switchOnLaterSettings } from './settings/laterSettings';
import {
  noteFormerPoints,
  noteFormerStandings,
  noteFormerStates,
} from './standing/formerStandings';
import { noteFormerChecks } from './stock/checks';
import { noteFormerMoves } from './stock/formerMoves';

/** A later step does it for all files that come by here, or what they have noted stays as it was. */
const skipped = () => undefined;

/**
 * Brings a file to the next version each; `FILE_VERSION` is their number. One that files have passed is
 * never changed again: what is missing then is another step.
 */
const STEPS = [
  () => {
    if (!value("SELECT count(*) FROM rec WHERE kind = 'authorization'")) {
      authorizeFormerLogins(allAccounts());
    }
    noteFormerChecks();
    giveLevelsThresholds();
  },
  () => run('DELETE FROM sold'),
  nameBoundUnits,
  skipped,
  noteFormerReturns,
  noteFormerUses,
  skipped,
  skipped,
  skipped,
  skipped,
  switchOnLaterSettings,
  enrolFormerHolders,
  noteFormerStandings,
  skipped,
  nameContractCards,
  () => followCustomers(),
  joinFormerShops,
  spellFormerNames,
  // By now ß, ł and the apostrophes of phones are plain there, too.
  spellFormerNames,
  noteFormerMoves,
  skipped,
  skipped,
  skipped,
  skipped,
  skipped,
  skipped,
  skipped,
  skipped,
  // Beside an amount of twenty digits they had lost all others.
  sumUpAnew,
  hideFormerSessions,
  // By now without dashes, and for customers that came by their card, too.
  spellFormerNames,
  skipped,
  skipped,
  endFormerOrders,
  skipped,
  // By now credit pays what is bought next, and another size is the same purchase.
  noteFormerStates,
  noteClearedLevels,
  noteFormerPoints,
  nameOwnTransfers,
  noteOwnShops,
  nameOwnersMoney,
];

/** Shops that were begun with an older program open as if they had been begun with this one. */
export function upgradeFile() {
  const version = fileVersion();
  if (version < STEPS.length) {
    console.log('  Bringing the shop’s file up to date, this can take a minute …');
    copyFile(`version${version}`);
  }
  for (const [index, step] of [...STEPS.entries()].slice(version)) {
    transaction(() => {
      step();
      noteFileVersion(index + 1);
    });
    // Some change records without a word, and the next one may have read them.
    tellWritten('');
  }
  // Programs that don't know the version of a file can have sold since.
  transaction(noteFormerSales);
}
