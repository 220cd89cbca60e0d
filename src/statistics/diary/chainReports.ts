import type { IconName } from '../../components/icons/IconFontSet';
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

/** Hands on the reports of a chain that the user has, one after the other. */
export async function findChainReports(
  onFound: (report: ChainReport) => void,
  onFailure: (error: Error) => void = () => undefined,
) {
  for (const report of reports.filter(({ right }) => PermissionSvc.hasPermission(right))) {
    try {
      if (await report.isThere()) onFound(report);
    } catch (error) {
      onFailure(error as Error);
    }
  }
}
