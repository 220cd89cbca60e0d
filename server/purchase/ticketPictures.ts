import { readFileSync } from 'node:fs';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';
import type { Session } from '../core/session';
import { billsToShop } from './receipts';

const MOST_KEPT = 200;

/** The bills whose codes stand on uploaded pictures, by the ids of these. */
const billsOn = new Map<string, number>();

let isPrepared = false;

function prepare() {
  if (isPrepared) return;
  isPrepared = true;
  // The loader of a started server hangs its own mark on the path.
  const [file] = require.resolve('zxing-wasm/reader/zxing_reader.wasm').split('?');
  const { buffer } = readFileSync(file);
  prepareZXingModule({ overrides: { wasmBinary: buffer as ArrayBuffer } });
}

/** The texts of all codes on a picture; a picture that can't be read is a picture all the same. */
async function codesOn(content: Uint8Array) {
  try {
    prepare();
    const codes = await readBarcodes(content, { formats: ['QRCode'] });
    return codes.map(({ text }) => text);
  } catch (error) {
    console.error('No codes read:', error);
    return [];
  }
}

/** Looks for the code of a bill on a picture that was just uploaded. */
export async function readTicketPicture(docId: string, content: Uint8Array) {
  const codes = await codesOn(content);
  const bill = codes.map((text) => Number(/\/eTicket\?pk=(\d+)$/.exec(text)?.[1])).find(Boolean);
  if (!bill) return;
  billsOn.set(docId, bill);
  // Whoever photographs a ticket asks for its totals at once.
  if (billsOn.size > MOST_KEPT) billsOn.delete(billsOn.keys().next().value as string);
}

/** What the ticket on a picture comes to; nothing of a picture that shows none, or somebody else's. */
export function totalsOnPicture(docId: unknown, session: Session) {
  const billId = billsOn.get(String(docId));
  const [bill] = billId ? billsToShop({ billId }, session) : [];
  return bill ? { totalNum: bill.totalNum, totalMoney: bill.goodsMoney } : {};
}
