/*
 * Prepares printing for two units that are set up differently. Both get tag templates for their
 * first shop, but only the main unit gets printer templates for bills and barcodes, and only the
 * other one is switched to the older print modes. The main unit needs two shops for this, the
 * other just one.
 */
import { ConnectType } from '../../src/print/PrintTemplate';
import { SceneType } from '../../src/print/SceneType';
import { saveParam } from '../core/params';
import { insert, type Rec } from '../core/records/record';
import { standardTemplate } from '../print/labels';
import type { Unit } from './seedUnit';

function makeTemplates({ session, shops: [first, second] }: Unit, hiddenFrom: number) {
  const add = (
    shopId: number,
    scene: number,
    name: string,
    fields: Partial<Rec<'printTemplate'>> & { printerMac?: string } = {},
  ) => {
    // The printer's address belongs inside the params text, so it is taken out of the fields that
    // are spread onto the record itself.
    const { printerMac = '', ...own } = fields;
    const params = { name, printerMac, printNumObj: {}, pauseTime: 0, printLanguage: 'zh' };
    const cloud = {
      connectTypeId: ConnectType.cloudBox,
      printerTypeId: 400,
      code: 'YH20260001',
    };
    // The cloud box is the default, and a template's own fields override it. The bluetooth one
    // replaces the connection and printer types and empties the code, so nothing of the cloud box
    // remains.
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
    printerTypeId: 280,
    printerMac: '00:15:83:2A:61:02',
    code: '',
  });
}

function makeTagTemplates({ session, shops: [{ id: shopId }] }: Unit) {
  const own = { ...session, shopId };
  // All fields of the standard template are kept, and only their print flag changes: with name,
  // price and barcode given, those three get 1 and the others 0.
  const shown = (names: string[]) =>
    Object.fromEntries(
      Object.entries(standardTemplate().fields).map(([name, field]) => [
        name,
        { ...field, print: names.includes(name) ? 1 : 0 },
      ]),
    );
  insert('tagTemplate', { ...standardTemplate(), name: '吊牌', defaultFlag: 1 }, own);
  // Spread after the standard template, so its width and fields replace the standard ones and
  // everything else is inherited.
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
  // Unlike the tag templates above, these are saved with the unit's session as it came and not
  // with the first shop's id put in.
  for (const code of codes) insert('codeTagTemplate', { ...standardTemplate(), ...code }, session);
}

function chooseOlderModes({ session, shops: [{ id }] }: Unit) {
  // The first switch is kept for the whole unit, the second only for its first shop.
  saveParam('unit', session.unitId, 'print_printMode', '1', session);
  saveParam('shop', id, 'enable_pc_print', '1', session);
}

export function makePrinters(main: Unit, other: Unit, hiddenFrom: number) {
  makeTagTemplates(main);
  makeTagTemplates(other);
  makeTemplates(main, hiddenFrom);
  chooseOlderModes(other);
}
