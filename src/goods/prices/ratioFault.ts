import { t } from '../../core/texts/i18n';

/** 0.8 is a slip for 80 %: goods would cost next to nothing. 0 stands for no ratio. */
export const ratioFault = (percent: number | string) =>
  Number(percent) > 0 && Number(percent) < 1 ? t('lowestRatio') : undefined;
