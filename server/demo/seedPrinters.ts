import { ConnectType } from '../../src/print/PrintTemplate';
import { SceneType } from '../../src/print/SceneType';
import { saveParam } from '../core/params';
import { insert, type Rec } from '../core/records/record';
import { standardTemplate } from '../print/labels';
import type { Unit } from './seedUnit';

/** What the maker has sold: only these are taken as printers. */
const PRINTERS = [
  { code: 'YH20260001', mac: 'YH20260001', printerType: 400, name: '云打印盒' },
  { mac: '00:15:83:2A:61:01', printerType: 270, name: 'QL-58' },
  { mac: '00:15:83:2A:61:02', printerType: 280, name: 'QL-80' },
  { mac: '00:15:83:2A:61:03', printerType: 290, name: 'QL-L1' },
  { code: 'QP20001', mac: 'QP20001', printerType: 410, name: '云小票机' },
  { code: 'QL30001', mac: 'QL30001', printerType: 420, name: '云标签机' },
];

const [box, , bluetooth] = PRINTERS;

function makeTemplates({ session, shops: [first, second] }: Unit, hiddenFrom: number) {
  const add = (
    shopId: number,
    scene: number,
    name: string,
    fields: Partial<Rec<'printTemplate'>> & { printerMac?: string } = {},
  ) => {
    const { printerMac = '', ...own } = fields;
    const params = { name, printerMac, printNumObj: {}, pauseTime: 0, printLanguage: 'zh' };
    const cloud = {
      connectTypeId: ConnectType.cloudBox,
      printerTypeId: box.printerType,
      code: box.code,
    };
    const template = { clientDeviceNo: shopId, scene, ...cloud, ...own };
    insert(
      'printTemplate',
      { ...template, params: JSON.stringify(params) },
      { ...session, shopId },
    );
  };
  add(first.id, SceneType.bill, '收银台小票');
  add(first.id, SceneType.barcode, '仓库标签', { hideUsers: [hiddenFrom] });
  add(second.id, SceneType.bill, '柜台蓝牙小票', {
    connectTypeId: ConnectType.bluetooth,
    printerTypeId: bluetooth.printerType,
    printerMac: bluetooth.mac,
    code: '',
  });
}

function makeTagTemplates({ session, shops: [{ id: shopId }] }: Unit) {
  const own = { ...session, shopId };
  const shown = (names: string[]) =>
    Object.fromEntries(
      Object.entries(standardTemplate().fields).map(([name, field]) => [
        name,
        { ...field, print: names.includes(name) ? 1 : 0 },
      ]),
    );
  insert('tagTemplate', { ...standardTemplate(), name: '吊牌', defaultFlag: 1 }, own);
  const price = {
    name: '价签',
    defaultFlag: 0,
    width: 50,
    fields: shown(['name', 'price', 'barcode']),
  };
  insert('tagTemplate', { ...standardTemplate(), ...price }, own);
  const codes = [
    { name: '吊牌 40×30', width: 40, high: 30 },
    { name: '吊牌 50×40', width: 50, high: 40 },
    { name: '价签 50×30', width: 50, high: 30, fields: shown(['name', 'price', 'barcode']) },
  ];
  for (const code of codes) insert('codeTagTemplate', { ...standardTemplate(), ...code }, session);
}

function chooseOlderModes({ session, shops: [{ id }] }: Unit) {
  saveParam('unit', session.unitId, 'print_printMode', '1', session);
  saveParam('shop', id, 'enable_pc_print', '1', session);
}

export function makePrinters(main: Unit, other: Unit, hiddenFrom: number) {
  for (const unit of [main, other]) {
    for (const printer of PRINTERS) insert('printer', printer, unit.session);
    makeTagTemplates(unit);
  }
  makeTemplates(main, hiddenFrom);
  chooseOlderModes(other);
}
