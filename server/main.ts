import { createServer, type RequestListener, type Server } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { dirname } from 'node:path';
import '../src/core/texts/laterTexts';
import { dropAnswers } from './ai/answerQuestion';
import { closeAssistantStreams } from './ai/assistantStreams';
import { hearErrors, tellOfError } from './core/background/connectionErrors';
import { allUnits, doAllDailyWork } from './core/background/daily';
import { doLongWork } from './core/background/longWork';
import { decideOutside } from './core/background/outsideWork';
import { closeListeners } from './core/background/push';
import { param } from './core/params';
import { ownCertificate } from './core/people/certificate';
import { SECURITY_CODE } from './core/people/securityCode';
import { Refusal } from './core/people/session';
import { closeDb, openDb, value, writeBackWhenQuiet } from './core/records/db';
import { testControl } from './core/testControl';
import { sayingIn, sayWhy } from './core/texts/say';
import { openTo } from './core/visitorAddress';
import { addShop } from './demo/addShop';
import { english } from './demo/english';
import { beginOwnShop, type OwnShop } from './demo/ownShop';
import { type DemoLanguage, demoLogins, prepareShop } from './demo/seed';
import { demoSecurityCode } from './demo/seedUnit';
import { acceptScannerLink, closeScannerLinks } from './devices/scanners';
import { sampleCardsPath } from './finance/sampleCards';
import { allStyles } from './goods/styleFilter';
import { answer, type Reach } from './http/answer';
import { admit, isNoBrowsers, turnAway } from './http/connections';
import { OPEN_TO_ALL, sendJson } from './http/reply';
import { devicesPath, paperPath } from './http/sendPages';
import { hasLogin } from './login/accounts';
import { tellReaders } from './message/newMessages';
import { startPrintProgram } from './pages/printProgram';
import { wholesalerPath } from './pages/wholesalerPage';
import { newStickersPath } from './stickers/stickers';

export { SHOP_LANGUAGES } from './demo/ownShopNames';
export {
  demoLogins,
  demoSecurityCode,
  devicesPath,
  newStickersPath,
  paperPath,
  sampleCardsPath,
  wholesalerPath,
};

/** Where the application looks for the program unless a shop says otherwise. */
export const PRINT_PORT = 22232;

interface ServerOptions extends Reach {
  /** 0 takes a free one. */
  port: number;
  /** ":memory:" for a shop that ends with the process. */
  dbFile: string;
  /** Begins with a new demonstration shop. */
  reset?: boolean;
  /** What a new demonstration shop speaks; Chinese, unless it is said. */
  language?: DemoLanguage;
  /** A new file gets this shop, with nothing in it, in place of the demonstration. */
  own?: OwnShop;
  /** The name of another shop, which the business gets beside those that are there. */
  addedShop?: string;
  /** This computer's name or number in that network. */
  networkAddress?: string;
  /** Where a program takes papers as one on the shop's PC does; without it there is none. */
  printPort?: number;
  /** Lets tests delay, cut or refuse calls. */
  testControl?: boolean;
}

/** A shop that was begun long ago can lack some of it. */
const whatIsThere = (language?: DemoLanguage) => ({
  logins: demoLogins
    .filter(({ account }) => hasLogin(account))
    .map(({ who, ...login }) => ({ ...login, who: language === 'en' ? english(who) : who })),
  hasSecurityCode: param('shop', 11, SECURITY_CODE) === demoSecurityCode,
  mayTakeScanPay: param('tenant', 9001, 'rofa_close_scan_pay') !== '1',
  hasWholesaler: Boolean(value("SELECT 1 FROM rec WHERE kind = 'unit' AND unitId = 3")),
});

/** A new shop speaks Chinese where this computer does, and English elsewhere. */
export const systemLanguage = (): DemoLanguage =>
  Intl.DateTimeFormat().resolvedOptions().locale.startsWith('zh') ? 'zh' : 'en';

function listenAt(server: Server, port: number, isOpen?: boolean) {
  // A device that asks again after a while uses its connection; one that closes meanwhile loses the request.
  server.keepAliveTimeout = 65_000;
  server.on('connection', admit);
  server.on('upgrade', (request, socket, head) => {
    hearErrors(socket);
    acceptScannerLink(request, socket, head).catch((error) => {
      tellOfError(error);
      socket.destroy();
    });
  });
  return new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, isOpen ? '0.0.0.0' : '127.0.0.1', resolve);
  });
}

const portOf = (server?: Server) => (server?.address() as AddressInfo | undefined)?.port;

export async function startServer(options: ServerOptions) {
  const answerAll: RequestListener = (request, response) => {
    if (isNoBrowsers(request, response)) return turnAway(request);
    response.on('error', tellOfError);
    answer(request, response, options).catch((error) => {
      if (error instanceof Refusal) {
        const spoken = request.headers['accept-language'] ?? '';
        const isNamed = /^[a-z]/i.test(spoken);
        return sendJson(response, {
          code: error.code,
          msg: sayingIn(isNamed ? spoken : 'zh-cn', () => sayWhy(error.message)),
          data: null,
          ...error.extra,
        });
      }
      tellOfError(error, request.url);
      if (!response.headersSent) response.writeHead(500, OPEN_TO_ALL);
      response.end();
    });
  };
  const server = createServer(answerAll);
  // Browsers let the application work only on this computer or behind an encrypted address.
  const secure = options.isOpen
    ? createSecureServer(await ownCertificate(dirname(options.dbFile)), answerAll)
    : undefined;
  // The port comes first: who can't have it must not touch the file of the server that has it.
  await listenAt(server, options.port, options.isOpen);
  if (secure) {
    await listenAt(secure, options.port && options.port + 1, true).catch((error) => {
      server.close();
      throw error;
    });
  }
  const clock = setInterval(doAllDailyWork, 10 * 60_000);
  const outside = setInterval(() => {
    decideOutside();
    doLongWork().catch((error) => console.error('Long work failed:', error));
    // The evening's reports wait for nobody's request.
    tellReaders({ id: '' });
    writeBackWhenQuiet();
  }, 5_000);
  const printProgram = options.printPort
    ? await startPrintProgram(options.printPort).catch(() =>
        console.error(
          `  Printing over a PC doesn't work now: port ${options.printPort} is in use. All else does.`,
        ),
      )
    : undefined;
  const close = async () => {
    clearInterval(clock);
    clearInterval(outside);
    closeListeners();
    dropAnswers();
    closeAssistantStreams();
    closeScannerLinks();
    await printProgram?.close();
    for (const one of secure ? [server, secure] : [server]) {
      one.closeAllConnections();
      await new Promise((resolve) => one.close(resolve));
    }
    closeDb();
  };
  let ownerPassword: string | undefined;
  try {
    openDb(options.dbFile, options.reset);
    if (options.own) ownerPassword = beginOwnShop(options.own);
    prepareShop({ language: options.language });
    if (options.addedShop) addShop(options.addedShop);
    // Otherwise the first one who asks for goods waits for all of them to be read.
    for (const unitId of allUnits()) allStyles({ unitId });
    testControl.start(Boolean(options.testControl));
    const { networkAddress } = options;
    openTo(
      networkAddress && `http://${networkAddress}:${portOf(server)}`,
      networkAddress && secure && `https://${networkAddress}:${portOf(secure)}`,
    );
  } catch (error) {
    await close();
    throw error;
  }
  const port = portOf(server) as number;
  return {
    port,
    securePort: portOf(secure),
    close,
    ownerPassword,
    ...whatIsThere(options.language),
  };
}

if (process.argv[1] === __filename) {
  const port = Number(process.env.PORT ?? 4000);
  const dbFile = process.env.DB ?? '.data/shop.db';
  startServer({ port, dbFile, language: systemLanguage(), printPort: PRINT_PORT }).then(
    (server) => {
      console.log(`The shop's server answers at http://localhost:${server.port}`);
      for (const { who, account, password } of server.logins) {
        console.log(`  ${who}  ${account}  ${password}`);
      }
      console.log(`  Its printed papers: http://localhost:${server.port}${paperPath}`);
      console.log(
        `  Its cloud printers and scanners: http://localhost:${server.port}${devicesPath}`,
      );
      if (server.hasWholesaler)
        console.log(`  Its wholesaler: http://localhost:${server.port}${wholesalerPath}`);
      console.log(`  Cards that it can read: http://localhost:${server.port}${sampleCardsPath}`);
      console.log(`  New touch stickers: http://localhost:${server.port}${newStickersPath}`);
    },
    (error) => {
      console.error(error.code === 'EADDRINUSE' ? `Port ${port} is in use` : error.message);
      process.exit(1);
    },
  );
}
