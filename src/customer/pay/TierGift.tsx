import { observer } from 'mobx-react-lite';
import { StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { figureText } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { moneyInWords } from '../../core/texts/moneyText';
import { listed, spaced } from '../../core/texts/punctuation';
import type { RechargeTier } from './RechargeStore';

interface Props {
  tier: RechargeTier;
  /** Of the gift, where it isn't money. */
  unit?: string;
}

/** What comes with a tier: "送50元、100积分". */
export const TierGift = observer(function TierGift({ tier, unit }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { useScore } = stores.commonStore;
  const money = Number(tier.value) || 0;
  const score = useScore ? Number(tier.score) || 0 : 0;
  if (!money && !score) return null;
  return (
    <Text style={styles.text}>
      {t('giftPrefix')}
      {money ? (
        <Text style={styles.figure}>{unit ? money + unit : moneyInWords(money)}</Text>
      ) : null}
      {money && score ? listed(['', '']) : null}
      {score ? <Text style={styles.figure}>{figureText(score)}</Text> : null}
      {score ? spaced('', t('scoreUnit')) : null}
    </Text>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    text: text.body,
    figure: { ...text.value, fontWeight: '600' },
  });
}
