import { t } from '../core/texts/i18n';
import type { PcConfig } from './OldPrintTemplateManager';

const LONGEST_MS = 60_000;

/** Not everything that somebody types is an address. */
function connect({ ip, port }: PcConfig) {
  try {
    return new WebSocket(`ws://${ip.trim()}:${String(port).trim()}`);
  } catch {
    throw new Error(t('pcPrinterNoAnswer'));
  }
}

/**
 * Hands a paper to the printer program on the shop's PC, once that is there. Any answer means that it was
 * printed.
 */
export function sendXML2PC(load: () => Promise<string>, address: PcConfig): Promise<void> {
  return new Promise((resolve, reject) => {
    const socket = connect(address);
    const end = (settle: () => void) => {
      clearTimeout(clock);
      // A paper that still came would be the second, since the user prints again.
      socket.close();
      settle();
    };
    const fail = () => failWith(new Error(t('pcPrinterNoAnswer')));
    const failWith = (error: Error) => end(() => reject(error));
    const clock = setTimeout(() => failWith(new Error(t('pcPrinterTimeOut'))), LONGEST_MS);
    socket.onopen = () => load().then((markup) => socket.send(markup), failWith);
    socket.onmessage = () => end(resolve);
    socket.onerror = fail;
    socket.onclose = fail;
  });
}
