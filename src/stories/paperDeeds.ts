import { callAs } from '../../server/call';
import { sendingForm } from '../../server/chain/sendingForm';
import { asUpstream, buyerAt, upstreamsOf } from '../../server/chain/upstreams';
import type { Session } from '../../server/core/people/session';
import { insert, records, update } from '../../server/core/records/record';
import { clearPapers, printedPapers } from '../../server/print/printedPapers';
import { HERE } from '../../server/stories/people';
import { skusOf } from '../goods/editor/goodsForm';
import { skuKey } from '../goods/editor/skuKey';
import { BillPrintSvc } from '../print/BillPrintSvc';
import { DeviceLab } from '../print/bluetooth/DeviceLab';
import { SkuTagPrintStore } from '../print/labels/SkuTagPrintStore';
import { PrintApi } from '../print/PrintApi';
import { PrintManager } from '../print/PrintManager';
import { ConnectType, type PrintTemplate, templateFrom } from '../print/PrintTemplate';
import { SceneType } from '../print/SceneType';
import { OcrStorageStore } from '../purchase/ocr/OcrStorageStore';
import { openScanStorage } from '../purchase/scan/openScanStorage';
import { ScanStorageStoreV2 } from '../purchase/scan/ScanStorageStoreV2';
import { submitScanStorage } from '../purchase/scan/submitScanStorage';
import { edit } from './goodsDeeds';
import { codeOf, specs, type Till } from './openTill';

const here: Session = { id: '', unitId: 1, shopId: HERE, userId: 101, isBoss: true, origin: '' };
const MAC = '00:11:22:33:44:55';

// --- Printers

/** The shop's only printer stands at the till, or its papers come from the cloud. */
export async function setUpPrinter(
  scene: 'bill' | 'barcode',
  values: Partial<PrintTemplate> = {},
  isNear = false,
) {
  clearPapers();
  for (const { id } of records('printTemplate', {}, here))
    update('printTemplate', id, { flag: -1 }, here);
  const lab = new DeviceLab().install();
  await PrintApi.saveTemplate({
    ...templateFrom({}),
    clientDeviceNo: HERE,
    scene: SceneType[scene],
    name: scene,
    ...(isNear
      ? { connectTypeId: ConnectType.bluetooth, printerTypeId: 270, printerMac: MAC }
      : { connectTypeId: ConnectType.cloudBox, printerTypeId: 400, code: 'BOX1' }),
    ...values,
  });
  await PrintManager.shared().print3TemplateManager.loadTemplate();
  return lab.addPrinter(scene, MAC);
}

export const printSale = (id: number) =>
  BillPrintSvc.printBill({ printType: 'bill', billType: 'sale', id });

/** Each piece of a purchase gets its label. */
export async function labelPurchase(id: number) {
  const labels = new SkuTagPrintStore({ billIds: id });
  await labels.load();
  await labels.chosen.print();
}

/** What came out, the oldest first; of several copies each is a paper. */
export const papers = () =>
  printedPapers()
    .map(({ markup }) => markup)
    .reverse();

// --- Bills of a wholesaler

const link = () => upstreamsOf(here, 'link')[0];

/** Whoever looks for what he is owed knows him by this name. */
export const nameWholesaler = () =>
  update('sc_org_supp', link().suppId, { name: 'the wholesaler' }, here);

/** He sells the shop so many jackets at 50. */
export function sendJackets(num: number) {
  const there = asUpstream(link(), here);
  const [known] = records('dres_style_detail', { flag: 1 }, there);
  const { colorId, sizeId } = known;
  const barcode = codeOf('jacket');
  const { val: tenantSpuId } = callAs(there, 'vx-dres-saveGoods', {
    hashKey: 'jacket',
    spuCommonDto: {
      name: 'jacket',
      code: 'jacket',
      colorIds: colorId,
      sizeIds: sizeId,
      stdprice1: 50,
    },
    spuBarcodes: [{ colorId, sizeId, barcode }],
    stock: [{ colorId, sizeId, stockNum: num }],
  }).data;
  const form = sendingForm([[{ tenantSpuId, colorId, sizeId }, num]], buyerAt(link(), here), there);
  const details = form.details.map((line) => ({
    ...line,
    price: 50,
    realPrice: 50,
    money: 50 * num,
  }));
  const main = { ...form.main, totalMoney: 50 * num };
  return Number(callAs(there, 'vx-rofa-saveBill', { ...form, main, details }).data.val);
}

async function noteJackets(till: Till) {
  await till.synchronise();
  const [{ id }] = till.ask('vx-dres-spu-list', { searchToken: 'jacket' }).rows;
  till.shop.goods.jacket = id;
}

/** Somebody scans the code on the bill, and stores what has come; jackets are to be sold for 100. */
export async function scanBill(till: Till, billid: number, come?: number) {
  const { upUniCode: sn, upUnitId: epid } = link();
  const store = new ScanStorageStoreV2({ billid, sn, epid });
  await openScanStorage(store, () => true);
  const [style] = store.styles;
  store.prices.setCommonProfit('stdprice1', 50);
  if (come !== undefined) store.edits.updateCustomSkuNumEdit(style, style.rows[0], come);
  const saved = await submitScanStorage(store);
  await noteJackets(till);
  return Number(saved?.val);
}

/** Somebody takes a picture of it. */
export async function photographBill(till: Till, billId: number) {
  const docId = `photo ${billId}`;
  insert('ticketPicture', { docId, billId }, { ...here, unitId: 0, shopId: 0, userId: 0 });
  const store = new OcrStorageStore('sync', undefined, docId);
  await store.load();
  for (const style of store.styles) {
    for (const line of style.lines.filter(({ size }) => !size))
      style.choose(line, 'size', { codeValue: specs.S, codeName: 'S', name: 'S' });
  }
  await store.submit(false);
  await noteJackets(till);
  // A picture tells neither what they are to be sold for, nor what their labels say.
  await edit(till, 'jacket', (goods) => {
    const [sku] = skusOf(goods);
    goods.barCodes.set(skuKey(sku), { ...sku, barcode: codeOf('jacket') });
    goods.changeProperty('stdprice1', 100);
    goods.prices.commonCalPrice('stdprice1', 100);
  });
}
