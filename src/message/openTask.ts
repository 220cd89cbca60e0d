import { withLoading } from '../components/popup/withLoading';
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

type Page = [screen: string, params?: object];

const customers: Page = ['CustomerIndexV2Screen'];
const checks: Page = ['GoodsIndexScreen', { initTabMode: 'CheckPlanFragment' }];
const states: Page = ['GoodsBatchEnableAndDisableRecordScreen'];

/** Where the outcome of each kind of task is on record. */
const RECORDS: Record<string, Page> = {
  batchAdjustSpuPrice: ['GoodBatchPriceAdjustRecordsScreen'],
  batchDeleteSpu: ['GoodsBatchDelRecordScreen'],
  batchDisableCust: customers,
  batchDisableSpu: states,
  batchEnableCust: customers,
  batchEnableSpu: states,
  batchUpdateCustProp: customers,
  batchUpdateSpuProp: ['BatchOperateRecordsScreen'],
  cancCheckP: checks,
  execCheckP: checks,
  mallSpuSync: ['VShopScreen'],
};

/** Our own server leaves its address out, which may be another one tomorrow. */
export const fileAddress = (fileUrl: string) =>
  new URL(fileUrl, sdnSvc.getCurrentUseLineByCode('base')).href;

/** Papers open, tables are the user's to keep, and other tasks have their records. */
export async function openTask({ name, jobType, fileUrl }: Task) {
  if (!fileUrl) {
    const [screen, params] = RECORDS[jobType] ?? ['MessageCenterScreen'];
    navigationRef.navigate(screen, params);
    return;
  }
  const address = fileAddress(fileUrl);
  if (!/\.pdf(\?|$)/i.test(address)) return withLoading(() => keepFile(address, name));
  const { navigate } = ownedNavigation(navigationRef as never);
  const uri = await withLoading(() => documents.download(address, name));
  navigate('PDFScreen', { source: { uri }, title: name });
}
