import { timers } from '../platform/timers';
import type { Papers } from './BillPrintParser';
import type { BluetoothDevice, PrinterConnection } from './printerConnection';
import { split } from './split';

const PIECE_BYTES = 2048;

interface Pace {
  speed: number;
  /** The printer answers whether it keeps up. */
  isAsked: boolean;
}

export async function writePapers(
  connection: PrinterConnection,
  device: BluetoothDevice,
  { commands, pauseSeconds }: Papers,
  { speed, isAsked }: Pace,
) {
  for (const [place, data] of commands.entries()) {
    if (place) await timers.sleep(pauseSeconds * 1000);
    const pieces = isAsked ? split(data, PIECE_BYTES * speed) : undefined;
    await connection.write(device, data, speed, undefined, pieces);
  }
}
