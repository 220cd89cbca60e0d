import { exampleText } from '../../core/texts/exampleText';
import { t } from '../../core/texts/i18n';

/** How a share becomes whole; rebates know the same codes. */
export const REWARD_PRECISION_MODE = {
  Round: '4',
  Ceil: '0',
  Floor: '1',
  Retention: '-1',
} as const;

const { Round, Ceil, Floor, Retention } = REWARD_PRECISION_MODE;

export const REWARD_PRECISION_MODE_OPTIONS = () => [
  { title: t('round'), subTitle: exampleText('roundTip4'), key: Round },
  { title: t('roundUp'), subTitle: exampleText('roundTip2'), key: Ceil },
  { title: t('roundDown'), subTitle: exampleText('roundTip3'), key: Floor },
  { title: t('notRound'), subTitle: '', key: Retention },
];

export const delayText = (delayDays: number) =>
  delayDays ? t('afterDays', { day: delayDays }) : t('immediately');

/** When a reward is issued after what it is for. */
export const DELAY_DAYS_OPTIONS = () =>
  [0, 7, 15, 30].map((delayDays) => ({ title: delayText(delayDays), delayDays }));
