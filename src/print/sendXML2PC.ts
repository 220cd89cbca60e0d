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

/** Hands a paper to the printer program on the shop's PC. Any answer means that it was printed. */
export function sendXML2PC(markup: string, address: PcConfig): Promise<void> {
  return new Promise((resolve, reject) => {
    const socket = connect(address);
    const end = (settle: () => void) => {
      clearTimeout(clock);
      // A paper that still came would be the second, since the user prints again.
      socket.close();
      settle();
    };
    const fail = () => end(() => reject(new Error(t('pcPrinterNoAnswer'))));
    const clock = setTimeout(() => end(() => reject(new Error(t('pcPrinterTimeOut')))), LONGEST_MS);
    socket.onopen = () => socket.send(markup);
    socket.onmessage = () => end(resolve);
    socket.onerror = fail;
    socket.onclose = fail;
  });
}
