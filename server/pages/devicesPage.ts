/*
 * Builds a page for operating the made devices and carries out what its buttons post. A posted
 * form goes through act first, and the page is then drawn from the devices as they stand
 * afterwards, with act's answer as the status line. Each section's forms carry the device code
 * back, which is how the next post finds its device. Scan inputs refer by id to a goods list that
 * is added once per unit at the end.
 */
import { DeviceType } from '../../src/devices/isCloudScannerDevice';
import type { Session } from '../core/people/session';
import { type Rec, records } from '../core/records/record';
import {
  changeDevice,
  isOnline,
  joinNetwork,
  type MadeDevice,
  madeDevices,
  readSetupCode,
} from '../devices/madeDevices';
import { holderOf, readWith, scannerWithCode } from '../devices/scanners';
import type { PageForm } from './PageForm';

/**
 * Null and undefined become empty text. An apostrophe stays as it is, so escaped values belong in
 * double-quoted attributes or between tags.
 */
const escapedHtml = (text: unknown) =>
  String(text ?? '').replace(/[&<>"]/g, (letter) => `&#${letter.charCodeAt(0)};`);

const joined = (hasJoined: boolean) => (hasJoined ? '已连接 Wi-Fi' : 'Wi-Fi 密码不正确');

/**
 * The first filled field decides, in the order read, setup, ssid, turn, and the rest are ignored.
 * An empty field counts as not sent.
 */
function act({ code, read, turn, ssid, password = '', setup }: PageForm) {
  if (read) {
    const reached = readWith(String(code), String(read).trim());
    return reached ? `已扫描 ${read}` : '没有设备在接收这把扫码枪';
  }
  if (setup) {
    // Undefined means there was no code to read, while false means joining failed, so the two must
    // not be merged into one falsy test.
    const hasJoined = readSetupCode(String(code));
    return hasJoined === undefined ? '手机上还没有配网二维码' : joined(hasJoined);
  }
  if (ssid) return joined(joinNetwork(String(code), String(ssid), String(password)));
  if (turn) changeDevice(String(code), { isOn: turn === 'on' });
  return '';
}

/** A form with the device's code beside what it asks. */
const form = (code: string, content: string) =>
  `<form method="post"><input type="hidden" name="code" value="${code}">${content}</form>`;

function deviceSection(device: MadeDevice) {
  const { code, name, deviceType, isOn, ssid } = device;
  const isScanner = deviceType === DeviceType.SCAN;
  const bound = isScanner ? scannerWithCode(code) : undefined;
  const { shopName, mobile } = holderOf(bound ?? {});
  // A missing network is tested before being online, so a device that never joined is not reported
  // as merely offline.
  const state = !ssid ? '未联网' : isOnline(device) ? `在线 · ${ssid}` : '离线';
  // A bound scanner without shop name or mobile reads as idle; one with no binding at all reads as
  // unbound.
  const holder = [shopName, mobile].filter(Boolean).join(' ') || (bound ? '空闲' : '未绑定');
  const about = [code, state, ...(isScanner ? [holder] : [])].join(' · ');
  return `<section><h2>${escapedHtml(bound?.name || name)}</h2><p>${escapedHtml(about)}</p>
${bound ? form(code, `<input name="read" placeholder="条码" list="goods${bound.unitId}" required><button>扫描</button>`) : ''}
${isScanner ? form(code, '<button name="setup" value="1">扫描手机上的配网码</button>') : ''}
${ssid ? form(code, `<button name="turn" value="${isOn ? 'off' : 'on'}">${isOn ? '关机' : '开机'}</button>`) : ''}
${form(code, '<input name="ssid" placeholder="Wi-Fi 名称" required><input name="password" placeholder="Wi-Fi 密码" required><button>连接</button>')}</section>`;
}

const MOST_GOODS = 30;

/** Codes to choose from, for whoever has no label at hand. */
function goodsList({ unitId, shopId }: Rec) {
  const session = { unitId, shopId, userId: 0 } as Session;
  const names = new Map(records('dres_style', {}, session).map(({ id, name }) => [id, name]));
  // Keeps the first row of each run with the same tenantSpuId: A, A, B gives one A and one B. This
  // relies on rows of one style being adjacent, since A, B, A would give three. Cutting after the
  // filter makes the limit count options, not raw rows.
  const options = records('dres_style_detail', {}, session)
    .filter(({ tenantSpuId }, index, all) => all[index - 1]?.tenantSpuId !== tenantSpuId)
    .slice(0, MOST_GOODS)
    .map(
      ({ barcode, tenantSpuId }) =>
        `<option value="${escapedHtml(barcode)}">${escapedHtml(names.get(tenantSpuId))}</option>`,
    );
  return `<datalist id="goods${unitId}">${options.join('')}</datalist>`;
}

/** The cloud devices of this computer's shops: typed codes are read as if from a label. */
export function devicesPage(given?: PageForm) {
  const news = given ? act(given) : '';
  const bound = madeDevices().flatMap(({ code }) => scannerWithCode(code) ?? []);
  // Keyed by unit so that each datalist id occurs once. If a unit has several scanners, the last
  // one supplies the shop whose goods are listed.
  const units = new Map(bound.map((device) => [device.unitId, device]));
  return `<!doctype html><html lang="zh"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>店铺设备</title>
<style>:root { color-scheme: light dark } body { font: 16px system-ui; max-width: 560px; margin: 24px auto; padding: 0 16px }
h1 { font-size: 22px } section { padding: 16px 0; border-top: 1px solid #8884 }
h2 { font-size: 17px; margin: 0 } p { margin: 4px 0 12px; color: #888 }
form { display: inline-flex; flex-wrap: wrap; gap: 8px; margin: 0 12px 12px 0 }
input, button { font: inherit; padding: 6px 12px; border: 1px solid #8886; border-radius: 8px }
button { padding: 6px 18px; border: 0; border-radius: 20px; color: #fff; background: #cc3520 }</style>
<body><h1>店铺设备</h1><p role="status">${escapedHtml(news)}</p>${madeDevices().map(deviceSection).join('\n')}
${[...units.values()].map(goodsList).join('')}`;
}
