import { allScanners, holderOf, readWith, switchScanner } from './scanners';
import type { Form } from './session';

const escapedHtml = (text: unknown) =>
  String(text ?? '').replace(/[&<>"]/g, (letter) => `&#${letter.charCodeAt(0)};`);

function act({ read, code, turn, id }: Form) {
  if (read) {
    const reached = readWith(String(code), String(read).trim());
    return reached ? `已扫描 ${read}` : '没有设备在接收这把扫码枪';
  }
  if (turn) switchScanner(Number(id), turn === 'on');
  return '';
}

/** The cloud scanners of the demonstration shop: typed codes are read as if from a label. */
export function devicesPage(form?: Form) {
  const news = form ? act(form) : '';
  const scanners = allScanners().map((device) => {
    const { id, code, name, mqttStatus } = device;
    const isOn = mqttStatus === 'ONLINE';
    const { shopName, mobile } = holderOf(device);
    return `<section><h2>${escapedHtml(name || code)}</h2>
<p>${escapedHtml(code)} · ${isOn ? '在线' : '离线'} · ${escapedHtml([shopName, mobile].filter(Boolean).join(' ') || '空闲')}</p>
<form method="post"><input type="hidden" name="code" value="${escapedHtml(code)}">
<input name="read" placeholder="条码" autofocus required><button>扫描</button></form>
<form method="post"><input type="hidden" name="id" value="${id}">
<button name="turn" value="${isOn ? 'off' : 'on'}">${isOn ? '关机' : '开机'}</button></form></section>`;
  });
  return `<!doctype html><html lang="zh"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>演示设备</title>
<style>body { font: 16px system-ui; margin: 24px; color: #333 } section { margin-bottom: 28px }
h2 { font-size: 17px; margin: 0 } p { color: #888 } form { display: inline }
input, button { font: inherit; padding: 6px 10px }</style>
<body><p role="status">${escapedHtml(news)}</p>${scanners.join('\n') || '<p>还没有扫码枪</p>'}`;
}
