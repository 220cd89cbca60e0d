import { randomInt } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { networkInterfaces } from 'node:os';

const PASSWORD_FILE = '.data/password.txt';

/** Holds all that the shop saved. */
export const SHOP_FILE = process.env.DB ?? '.data/shop.db';

/** Networks that other programs make within this computer. */
const VIRTUAL = /^(br-|docker|podman|tailscale|utun|vboxnet|veth|virbr|vmnet)|vethernet|virtual/i;

/** Under which addresses other devices of the network find this computer, the likeliest first. */
export const networkAddresses = () =>
  Object.entries(networkInterfaces())
    .sort(([one], [other]) => Number(VIRTUAL.test(one)) - Number(VIRTUAL.test(other)))
    .flatMap(([, addresses]) => addresses)
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
    .map(({ address }) => address);

/** Whoever is in the network could try the password that everybody knows. */
export function choosePassword(isOpen) {
  if (process.env.DEMO_PASSWORD) return;
  if (!existsSync(PASSWORD_FILE)) {
    if (!isOpen) return;
    mkdirSync('.data', { recursive: true });
    writeFileSync(PASSWORD_FILE, `Shop${randomInt(100_000, 1_000_000)}`, { mode: 0o600 });
  }
  process.env.DEMO_PASSWORD = readFileSync(PASSWORD_FILE, 'utf8');
}

/** Whoever misses this is locked out, and an owner may read nothing but his own language. */
const SHOWN_ONCE = {
  zh: '密码只显示这一次：请记下，或在“账号安全”中修改。',
  'zh-tw': '密碼只顯示這一次：請記下，或在「帳號安全」中修改。',
  en: 'The password is shown this once: note it, or change it under "Account security".',
  ja: 'パスワードの表示は今回だけです。控えるか、「アカウントの安全」で変更してください。',
  es: 'La contraseña solo se muestra esta vez: anótela o cámbiela en “Seguridad de la cuenta”.',
  ru: 'Пароль виден только сейчас: запишите его или смените в разделе «Безопасность аккаунта».',
  th: 'รหัสผ่านแสดงครั้งนี้ครั้งเดียว โปรดจดไว้ หรือเปลี่ยนที่ “ความปลอดภัยของบัญชี”',
  ka: 'პაროლი მხოლოდ ახლა ჩანს: ჩაიწერეთ ან შეცვალეთ აქ: „ანგარიშის უსაფრთხოება“.',
};

/** Prints where the application, the shop's devices and its papers are, and who can log in. */
function tellWhatIsThere(server, addresses, pages, own) {
  const here = `http://localhost:${server.port}`;
  console.log(`\n  Quillo:  ${here}`);
  for (const address of addresses) {
    console.log(`  On other devices of this network:  https://${address}:${server.securePort}`);
  }
  if (addresses.length) {
    console.log(
      '  Each browser warns once that nobody vouches for this address: go on all the same.',
    );
  }
  const canTell = own || server.logins.length;
  // The application speaks as this computer does.
  const button = pages.systemLanguage() === 'zh' ? ' (密码登录)' : '';
  console.log(`\n  Log in with password${button}${canTell ? ':' : ', as the owner or the staff.'}`);
  if (own) {
    console.log(`  ${own.phone}  password ${server.ownerPassword}`);
    console.log(`  ${SHOWN_ONCE[own.language]}`);
  }
  for (const { who, account, password } of server.logins) {
    console.log(`  ${who.padEnd(10)} ${account}  password ${password}`);
  }
  if (server.hasSecurityCode) {
    console.log(`\n  Money is given back with the security code ${pages.demoSecurityCode}.`);
  }
  console.log(`  The shop's cloud printers and scanners: ${here}${pages.devicesPath}`);
  console.log(`  What the shop prints: ${here}${pages.paperPath}`);
  if (server.hasWholesaler) {
    console.log(`  Be the shop's wholesaler: ${here}${pages.wholesalerPath}`);
  }
  if (server.mayTakeScanPay) {
    console.log(`  Cards to apply for online payment: ${here}${pages.sampleCardsPath}`);
  }
  console.log(`  New touch stickers: ${here}${pages.newStickersPath}`);
  console.log('\n  Ctrl+C ends it; what was saved stays.');
}

/** Starts the shop's server and says what one can do there. */
export async function openShop(options) {
  const { port, reset = false, isOpen = false, staticDir, own, addedShop } = options;
  choosePassword(isOpen);
  const { tsImport } = await import('tsx/esm/api');
  const pages = await tsImport('../server/main.ts', import.meta.url);
  const { language = pages.systemLanguage() } = options;
  try {
    const server = await pages.startServer({
      port: Number(port),
      dbFile: SHOP_FILE,
      staticDir,
      reset,
      isOpen,
      networkAddress: isOpen ? networkAddresses()[0] : undefined,
      language,
      own,
      addedShop,
      printPort: pages.PRINT_PORT,
    });
    // Nobody starts it again while customers wait, and each request keeps all that it wrote or nothing.
    process.on('uncaughtException', (error) => console.error('An unexpected error:', error));
    tellWhatIsThere(server, isOpen && staticDir ? networkAddresses() : [], pages, own);
    for (const signal of ['SIGINT', 'SIGTERM']) {
      process.once(signal, () => server.close().then(() => process.exit()));
    }
    return server;
  } catch (error) {
    const isTaken = error.code === 'EADDRINUSE';
    const advice = `Port ${error.port} is in use. Choose another one: -- --port ${error.port + 1}`;
    console.error(isTaken ? advice : error.message);
    process.exit(1);
  }
}
