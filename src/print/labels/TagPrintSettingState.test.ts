import '../../core/saving/watchChanges';
import { beforeAll, expect, test, vi } from 'vitest';
import type { Rec } from '../../../server/core/records/record';
import { ask, openTestShop, removeAll } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { goodsCodeLabels } from '../labelTemplates';
import { PrintApi } from '../PrintApi';
import { PrintSettingStore } from '../PrintSettingStore';
import { TagPrintSettingState } from './TagPrintSettingState';

beforeAll(() => openTestShop());

const templates = (): Rec<'tagTemplate'>[] =>
  ask('vx-printer-fetchTagTemplates', { shopId: 11 }).rows;
const named = (name: string) => templates().find((template) => template.name === name);

test('a template becomes the shop’s usual one, and what else was changed is still there', async () => {
  const state = new TagPrintSettingState();
  await state.load(named('价签')?.id);
  expect(state.hasChanges).toBe(false);
  state.setPageSize(70, 40);
  await state.makeDefault();
  expect(state.settings.setting.get('width')).toBe(70);
  expect(state.hasChanges).toBe(true);
  expect(named('价签')).toMatchObject({ defaultFlag: 1, width: 50 });
  expect(named('吊牌')).toMatchObject({ defaultFlag: 0 });
  await state.save();
  expect(named('价签')).toMatchObject({ defaultFlag: 1, width: 70 });
});

test('two people change a template, and both changes stay', async () => {
  const { id } = templates()[0];
  const state = new TagPrintSettingState();
  await state.load(id);
  const { ver: _ver, ...own } = templates()[0];
  ask('vx-printer-saveTagTemplate', { ...own, marginTop: 7 });
  state.changeField('brand', { print: 1 });
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  await state.save();
  expect(alert).toHaveBeenCalledOnce();
  expect(templates()[0]).toMatchObject({ marginTop: 7, fields: { brand: { print: 1 } } });
  expect([state.settings.setting.get('marginTop'), state.hasChanges]).toEqual([7, false]);
  state.setPageSize(60, 40);
  await state.save();
  expect(templates()[0]).toMatchObject({ marginTop: 7, width: 60 });
});

test('a new template has the standard fields, needs a name, and is one however often it is saved', async () => {
  const state = new TagPrintSettingState();
  await state.load();
  state.startNew();
  await expect(state.save()).rejects.toThrow('请输入名称');
  expect(state.hasChanges).toBe(true);
  expect(state.nameFault('七个字的名称啊')).toContain('不超过6个字');
  state.rename('新吊牌');
  state.changeField('brand', { print: 1 });
  const before = templates().length;
  await state.save();
  expect(state.hasChanges).toBe(false);
  state.changeField('price', { print: 0 });
  await state.save();
  expect(templates()).toHaveLength(before + 1);
  const { fields } = named('新吊牌') as Rec<'tagTemplate'>;
  const printed = Object.keys(fields).filter((name) => fields[name].print === 1);
  expect(printed.sort()).toEqual(['barcode', 'brand', 'code', 'color', 'name', 'size']);
});

test('a usual template stays it when making it so again fails', async () => {
  const state = new TagPrintSettingState();
  await state.load();
  vi.spyOn(PrintApi, 'setDefaultTagTemplate').mockRejectedValueOnce(new Error('offline'));
  await expect(state.makeDefault()).rejects.toThrow('offline');
  expect(state.settings.setting.get('defaultFlag')).toBe(1);
  expect(state.hasChanges).toBe(false);
});

test('a shop without a template begins with a label of the usual size', async () => {
  removeAll('tagTemplate');
  const state = new TagPrintSettingState();
  await state.load();
  expect(['width', 'high'].map((side) => state.settings.setting.get(side))).toEqual([40, 30]);
  expect(state.hasChanges).toBe(false);
});

test('a template for goods codes is made and changed, and is none of the shop’s other labels', async () => {
  const open = async (id?: number) => {
    const state = new TagPrintSettingState(new PrintSettingStore('tag', goodsCodeLabels));
    await state.load(id);
    return state;
  };
  const others = templates();
  const made = await open();
  made.rename('新吊牌');
  await made.save();
  const changed = await open(made.id);
  expect([changed.hasChanges, changed.hasPrintedField]).toEqual([false, true]);
  changed.setPageSize(60, 40);
  await changed.save();
  const { rows } = ask('vx-printer-findPZMTemplates', { id: made.id });
  expect(rows).toMatchObject([
    { name: '新吊牌', width: 60, picture: expect.stringMatching('<svg') },
  ]);
  expect(templates()).toEqual(others);
});
