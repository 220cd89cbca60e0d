import { Toast } from '../components/popup/Toast';
import { withLoading } from '../components/popup/withLoading';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { ownedNavigation } from '../duo/ownedNavigation';
import { navigationRef } from '../navigation/navigationRef';
import { sdnSvc } from '../net/sdnSvc';
import { documents } from '../platform/documents';
import { keepFile } from '../platform/keepFile';

/** Something that the server does by itself, or has done. */
export interface Task {
  /** What was done, or what the file is called. */
  name: string;
  jobType: string;
  fileUrl?: string;
}

interface Page {
  screen: string;
  params?: object;
  /** Whoever has one of them may see it. */
  rights?: string[];
}

const { goods, customer, check } = Features;
const { batchEnable, batchDel, batchOperate, batchAdjustPrice } = goods;

const goodsBatch = (screen: string): Page => ({
  screen,
  rights: [batchEnable, batchDel, batchOperate, batchAdjustPrice],
});
const customers: Page = { screen: 'CustomerIndexV2Screen', rights: [customer.query] };
const checks: Page = {
  screen: 'GoodsIndexScreen',
  params: { initTabMode: 'CheckPlanFragment' },
  rights: [check.query],
};
const states = goodsBatch('GoodsBatchEnableAndDisableRecordScreen');

/** Where the outcome of each kind of task is on record. */
const RECORDS: Record<string, Page> = {
  batchAdjustSpuPrice: goodsBatch('GoodBatchPriceAdjustRecordsScreen'),
  batchDeleteSpu: goodsBatch('GoodsBatchDelRecordScreen'),
  batchDisableCust: customers,
  batchDisableSpu: states,
  batchEnableCust: customers,
  batchEnableSpu: states,
  batchUpdateCustProp: customers,
  batchUpdateSpuProp: goodsBatch('BatchOperateRecordsScreen'),
  cancCheckP: checks,
  execCheckP: checks,
  mallSpuSync: { screen: 'VShopScreen' },
};

/** Our own server leaves its address out, which may be another one tomorrow. */
export const fileAddress = (fileUrl: string) =>
  new URL(fileUrl, sdnSvc.getCurrentUseLineByCode('base')).href;

/** Papers open, tables are the user's to keep, and other tasks have their records. */
export async function openTask({ name, jobType, fileUrl }: Task) {
  if (!fileUrl) {
    const { screen, params, rights }: Page = RECORDS[jobType] ?? { screen: 'MessageCenterScreen' };
    if (!rights || rights.some(PermissionSvc.hasPermission)) navigationRef.navigate(screen, params);
    else Toast.show(PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE);
    return;
  }
  const address = fileAddress(fileUrl);
  if (!/\.pdf(\?|$)/i.test(address)) return withLoading(() => keepFile(address, name));
  const { navigate } = ownedNavigation(navigationRef as never);
  const uri = await withLoading(() => documents.download(address, name));
  navigate('PDFScreen', { source: { uri }, title: name });
}
