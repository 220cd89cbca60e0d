import type { IconName } from '../../components/icons/IconFontSet';
import { loadInBackground } from '../../core/loading/loadAgain';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import type { TextKey } from '../../core/texts/i18n';
import { DiarySvc } from './DiarySvc';

export interface ChainReport {
  text: TextKey;
  icon: IconName;
  screen: string;
  right: string;
  /** Whether the shop has it: only the server knows. */
  isThere: () => Promise<boolean>;
}

const reports: ChainReport[] = [
  {
    text: 'chainCheckBalanceNote',
    icon: 'riji-lianyingduizhang',
    screen: 'ChainCheckBalanceNoteScreen',
    right: Features.diary.chainCheckBalanceNote,
    isThere: DiarySvc.settlesWithChain,
  },
  {
    text: 'distributionCenter',
    icon: 'riji-fenxiaozhongxin',
    screen: 'DistributionCenterScreen',
    right: Features.diary.distributionCenter,
    isThere: DiarySvc.hasJoinedDistribution,
  },
];

/** Hands on the reports of a chain that the user has, one after the other; what can't be read follows later. */
export async function findChainReports(onFound: (report: ChainReport) => void) {
  for (const report of reports.filter(({ right }) => PermissionSvc.hasPermission(right))) {
    await loadInBackground(async () => {
      if (await report.isThere()) onFound(report);
    });
  }
}
