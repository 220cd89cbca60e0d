// @vitest-environment jsdom
import { beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { SaveKey } from '../../core/saving/SaveKey';
import { VipCardApi } from '../card/VipCardApi';
import { askForLabel } from './ChooseLabelScreen';
import { ChooseLabelStore } from './ChooseLabelStore';
import { CustomerLabelStore, LabelCandidatesStore } from './CustomerLabelStore';

beforeAll(() => openTestShop());

const allLabelsOf = (custId: number) =>
  ask('vx-amkt-listLabelByCustId', { custId }).rows.map(
    ({ labelName }: { labelName: string }) => labelName,
  ) as string[];

test('a customer with 25 labels keeps those that the picker never showed', async () => {
  const { id: custId } = ask('vx-mdm-user-cust-list', { orderBy: 'id' }).rows[1];
  const all = allLabelsOf(custId);
  expect(all).toHaveLength(25);
  const first = await VipCardApi.listLabelByCustId({
    pageNo: 1,
    pageSize: 20,
    jsonParam: { custId },
  });
  const store = new ChooseLabelStore(first.data.rows);
  await store.reload();
  await store.addCustomerLabel('新标签', new SaveKey());
  const [added] = store.dataSource;
  store.ticked.toggle(added);
  store.ticked.toggle(first.data.rows?.[0] as typeof added);
  await store.handleOnSave(custId);
  expect(allLabelsOf(custId)).toEqual([...all.slice(1), '新标签']);
});

test('customers get a label and lose it; whoever was chosen stays chosen under another search', async () => {
  const { val: labelId } = ask('vx-amkt-saveCustomerLabel', { labelName: '测试' });
  const candidates = new LabelCandidatesStore(labelId);
  await candidates.reload();
  const [first, second] = candidates.dataSource;
  candidates.ticked.toggle(first);
  candidates.searchToken = second.mobile ?? '';
  await candidates.reload();
  candidates.ticked.toggleAll(candidates.dataSource);
  expect(candidates.ticked.hasAll(candidates.dataSource)).toBe(true);
  expect(candidates.ticked.size).toBe(2);
  await candidates.editLabelOnSave();

  const store = new CustomerLabelStore(labelId, '测试');
  await store.customers.reload();
  expect(store.customers.total).toBe(2);
  await store.deleteLabelCustomer(first.id);
  expect(store.customers.dataSource.map(({ id }) => id)).toEqual([second.id]);
});

test('a refused name gives way to the old one', async () => {
  const { val: labelId } = ask('vx-amkt-saveCustomerLabel', { labelName: '旧名' });
  const store = new CustomerLabelStore(labelId, '旧名');
  vi.spyOn(VipCardApi, 'saveLabel').mockRejectedValueOnce(new Error('断网'));
  await expect(store.rename('新名')).rejects.toThrow('断网');
  expect(store.labelName).toBe('旧名');
  await store.rename('新名');
  expect(store.labelName).toBe('新名');
});

test('a label that was added without an answer stays when the next one is added', async () => {
  const prompt = vi.spyOn(PromptInputDialog, 'show').mockReturnValue();
  const save = VipCardApi.saveLabel;
  vi.spyOn(VipCardApi, 'saveLabel').mockImplementationOnce(async (params) => {
    await save(params);
    throw new Error('断网');
  });
  const store = new ChooseLabelStore();
  const add = (labelName: string) => {
    askForLabel(store);
    return prompt.mock.lastCall?.[0].onConfirm(labelName);
  };
  await expect(add('试甲')).rejects.toThrow('断网');
  await add('试乙');
  const names = store.dataSource.map(({ labelName }) => labelName);
  expect(names).toEqual(expect.arrayContaining(['试甲', '试乙']));
});
