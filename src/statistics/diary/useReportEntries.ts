import { useEffect, useState } from 'react';
import type { IconName } from '../../components/icons/IconFontSet';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import type { TextKey } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ReportOpener } from '../ReportScopeStore';
import { SalesStatisticStaffPerformanceStore } from '../staff/SalesStatisticStaffPerformanceStore';
import { findChainReports } from './chainReports';

export interface ReportEntry {
  text: TextKey;
  icon: IconName;
  handler: () => void;
}

const { diary, sale } = Features;

/** The reports that each shop has, and who may open them. They go on with the days and shops of the page before. */
export const reports = (
  { navigate }: Pick<ScreenProps['navigation'], 'navigate'>,
  opener?: ReportOpener,
) =>
  [
    {
      text: 'staffPerformance',
      icon: 'ic_user',
      // Whoever sells reads his own.
      right: PermissionSvc.hasPermission(sale.add) ? sale.add : diary.staffPerformance,
      open() {
        const store = new SalesStatisticStaffPerformanceStore().begin(opener);
        navigate('ClerkPerformanceScreen', { store, title: store.title });
      },
    },
    {
      text: 'businessSum',
      icon: 'statements',
      right: diary.businessSum,
      open() {
        navigate('MarketSumScreen', opener);
        track('UA_DIARY_BUSINESS_COLLECT');
      },
    },
    {
      text: 'goodsAnalysis',
      icon: 'ic_analyze',
      right: diary.goodsAnalyze,
      open: () => navigate('GoodAnalyseScreen', opener),
    },
  ] satisfies (Pick<ReportEntry, 'text' | 'icon'> & { right: string; open: () => void })[];

/** The reports that the diary leads to. Those of a chain come when the server has said that there are some. */
export function useReportEntries(
  navigation: ScreenProps['navigation'],
  opener: ReportOpener,
): ReportEntry[] {
  const [chainEntries, setChainEntries] = useState<ReportEntry[]>([]);

  useEffect(() => {
    let isOpen = true;
    findChainReports(({ text, icon, screen }) => {
      const entry = { text, icon, handler: () => navigation.navigate(screen) };
      if (isOpen) setChainEntries((entries) => [...entries, entry]);
    });
    return () => {
      isOpen = false;
    };
  }, [navigation]);

  const own = reports(navigation, opener)
    .filter(({ right }) => PermissionSvc.hasPermission(right))
    .map(({ text, icon, open }) => ({ text, icon, handler: open }));
  return [...own, ...chainEntries];
}
