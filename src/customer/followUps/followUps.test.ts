import '../../core/saving/watchChanges';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { UploadSvc } from '../../net/UploadSvc';
import { FollowUpEditStore } from './FollowUpEditStore';
import { FollowUpListStore } from './FollowUpListStore';

beforeAll(() => openTestShop());
afterEach(() => vi.restoreAllMocks());

test('a talk is written down with its photos, changed and removed', async () => {
  const custId = ask('vx-mdm-saveCustomer', { userCust: { userName: '待回访' } }).val;
  const list = new FollowUpListStore(custId);
  let lastDocument = 70;
  vi.spyOn(UploadSvc, 'uploadFile').mockImplementation(async () => {
    lastDocument += 1;
    return String(lastDocument);
  });

  const store = new FollowUpEditStore(list);
  expect([store.fault, store.hasChanges]).toEqual(['请选择回访方式', false]);
  store.chooseWay(1);
  expect([store.fault, store.staffName]).toEqual([undefined, '李木子']);
  store.chooseStaff(102, '陈静');
  store.form.change({ content: '想周末来试' });
  store.images.selectedImagesChanged(['a.jpg', 'b.jpg']);
  await vi.waitFor(() => expect(store.images.isReady).toBe(true));
  await store.submit();
  expect([store.fault, store.hasChanges]).toEqual([undefined, false]);

  await list.reload();
  const [first] = list.dataSource;
  expect(first).toMatchObject({ type: 2, content: '想周末来试', vxCaption: { staffId: '陈静' } });
  const change = new FollowUpEditStore(list, first);
  expect([change.way, change.staffName, change.hasChanges]).toEqual(['微信', '陈静', false]);
  const [gone, kept] = change.images.photos;
  change.images.removeImageOrVideo(gone);
  expect(change.hasChanges).toBe(true);
  await change.submit();
  await list.reload();
  expect(list.dataSource).toMatchObject([{ docIds: kept.docId, content: '想周末来试' }]);

  await list.softDelete(list.dataSource[0]);
  await list.reload();
  expect(list.dataSource).toEqual([]);
});

test('whoever writes down a talk is the one who had it, unless he names another', async () => {
  const custId = ask('vx-mdm-saveCustomer', { userCust: { userName: '老顾客' } }).val;
  const list = new FollowUpListStore(custId);
  const store = new FollowUpEditStore(list);
  store.chooseWay(1);
  await store.submit();
  await list.reload();
  expect(list.dataSource).toMatchObject([{ staffId: 101, vxCaption: { staffId: '李木子' } }]);
});
