/*
 * Lists and saves print templates and looks up a printer by its mac; an unknown one gives an
 * answer with both fields undefined, not an error.
 */
import { list, records, save } from '../record';
import { allow, everybody } from '../rights';
import type { Handler } from '../session';

export default {
  'vx-printer-fetchPrintPrinter': list('printTemplate', { orderBy: 'id' }),
  'vx-printer-savePrintPrinter': allow(everybody, save('printTemplate')),
  'vx-printer-checkPrinterV2': ({ printerMac }, session) => {
    const [printer] = records('printer', { mac: printerMac }, session);
    return { printerType: printer?.printerType, btPassword: printer?.btPassword };
  },
} satisfies Record<string, Handler>;
