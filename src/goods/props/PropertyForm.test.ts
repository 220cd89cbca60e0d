import '../../core/saving/watchChanges';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { defaultUnit } from '../../core/defaultUnit';
import { stores } from '../../core/stores';
import { DictSvc } from '../../db/DictSvc';
import { GoodPropsType } from './GoodPropsType';
import { GoodsCategoryApi } from './GoodsCategoryApi';
import { PropertyForm } from './PropertyForm';
import type { PropsEntry } from './PropsEntry';

beforeAll(async () => {
  await openTestShop();
});

beforeEach(() => {
  vi.restoreAllMocks();
  vi.spyOn(AppAlert, 'alert').mockReturnValue();
  for (const name of ['loading', 'success', 'dismiss'] as const) {
    vi.spyOn(Toast, name).mockReturnValue();
  }
});

const entries = (typeId: GoodPropsType): PropsEntry[] =>
  ask('vx-qtr2-conf-dictListWithDresNum', { typeId }).rows;

test('a new brand is found by its pinyin, and no longer offered once it is stopped', async () => {
  const form = new PropertyForm(GoodPropsType.brand);
  expect(form.hasChanges).toBe(false);
  form.change({ name: ' 山茶花 ' });
  expect(form.hasChanges).toBe(true);
  const done = vi.fn(() => expect(form.hasChanges).toBe(false));
  await form.save(done);
  expect(done).toHaveBeenCalledTimes(1);
  const offered = async () => (await DictSvc.getBrandItems('sch')).map(({ codeName }) => codeName);
  expect(await offered()).toEqual(['山茶花']);

  const [entry] = entries(GoodPropsType.brand).filter(({ codeName }) => codeName === '山茶花');
  const editor = new PropertyForm(GoodPropsType.brand, entry);
  vi.spyOn(GoodsCategoryApi, 'disableProperty').mockRejectedValueOnce(new Error('没有网络'));
  await editor.switchAtOnce(false);
  expect([editor.isInUse, editor.hasChanges]).toEqual([true, false]);
  await editor.switchAtOnce(false);
  expect([editor.isInUse, editor.hasChanges]).toEqual([false, false]);
  await vi.waitFor(async () => expect(await offered()).toEqual([]));
});

test('one unit alone is the default one, and quantities are written in it', async () => {
  const [other] = entries(GoodPropsType.unit).filter(({ codeName }) => codeName === '双');
  const form = new PropertyForm(GoodPropsType.unit, other);
  form.change({ isDef: true });
  await form.save(() => undefined);
  expect(defaultUnit.name).toBe('双');
  const marked = () =>
    entries(GoodPropsType.unit)
      .filter(({ props }) => props?.includes('"isDef":"1"'))
      .map(({ codeName }) => codeName);
  expect(marked()).toEqual(['双']);
  // A form that is older than the mark doesn't take it away.
  ask('vx-config-save-dict', { id: other.id, typeId: 633, codeName: '双', props: '{"isDef":"0"}' });
  expect(marked()).toEqual(['双']);
});

test('an entry that is switched in the list beside an editor stays out of its save', async () => {
  const [edited, switched] = entries(GoodPropsType.style);
  const form = new PropertyForm(GoodPropsType.style, edited);
  form.change({ rem: '上班穿' });
  await stores.goodPropsStore.switchEntry(GoodPropsType.style, switched.id, false);
  await form.save(() => undefined);
  const saved = entries(GoodPropsType.style);
  const now = ({ id }: PropsEntry) => saved.find((entry) => entry.id === id);
  expect(now(edited)).toMatchObject({ codeName: edited.codeName, rem: '上班穿', flag: 1 });
  expect(now(switched)).toMatchObject({ codeName: switched.codeName, flag: 0 });
});

test('the lists tell how many goods each entry has', () => {
  const goods: { liningId?: number }[] = ask('vx-dres-spu-list', {
    flags: '0,1',
    servFlag: -1,
  }).rows;
  for (const { codeValue, dresSpuCount } of entries(GoodPropsType.material)) {
    expect(dresSpuCount).toBe(goods.filter(({ liningId }) => liningId === codeValue).length);
    expect(dresSpuCount).toBeGreaterThan(0);
  }
});

test('who corrects a brand’s name leaves the price factors that somebody has just changed', async () => {
  const own = entries(GoodPropsType.brand)[0];
  const form = new PropertyForm(GoodPropsType.brand, own);
  const colleague = new PropertyForm(GoodPropsType.brand, own);
  colleague.changePriceRate({ stdprice1: 1.2 });
  await colleague.save(() => undefined);
  form.change({ name: '改了名' });
  const done = vi.fn();
  await form.save(done);
  expect(done).toHaveBeenCalled();
  const [saved] = entries(GoodPropsType.brand).filter(({ id }) => id === own.id);
  expect(saved.codeName).toBe('改了名');
  expect(JSON.parse(saved.props ?? '')).toMatchObject({ stdprice1: 1.2 });
  expect(AppAlert.alert).toHaveBeenLastCalledWith('提示', expect.stringContaining('保留'));
});

test.each([
  ['保留他人的', '别人的'],
  ['保存我的', '我的'],
])('where both changed a name, the user says which one counts: %s', async (answer, name) => {
  const own = entries(GoodPropsType.style)[1];
  const form = new PropertyForm(GoodPropsType.style, own);
  const colleague = new PropertyForm(GoodPropsType.style, own);
  colleague.change({ name: `别人的${answer}` });
  await colleague.save(() => undefined);
  form.change({ name: `我的${answer}`, rem: answer });
  vi.mocked(AppAlert.alert).mockImplementation((_title, message, buttons) => {
    expect(message).toContain(`名称：别人的${answer}（您填写的是 我的${answer}）`);
    buttons?.find(({ text }) => text === answer)?.onPress?.();
  });
  await form.save(() => undefined);
  const [saved] = entries(GoodPropsType.style).filter(({ id }) => id === own.id);
  expect(saved).toMatchObject({ codeName: name + answer, rem: answer });
});
