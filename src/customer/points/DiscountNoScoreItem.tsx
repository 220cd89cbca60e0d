import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { DiscountField } from '../../components/form/DiscountField';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { divide, times } from '../../core/numbers/DecimalMath';
import { changeParameters } from '../../core/parameters/parameterGroups';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScoreRuleSettingsStore } from './ScoreRuleSettingsStore';
import { canEditScoreRules } from './scorePermission';

const SWITCH = 'discount_not_produce_score';
const LIMIT = 'discount_not_produce_score_limit';
const STANDARD = '0.5';

interface Props {
  settings: ScoreRuleSettingsStore;
  isReady: boolean;
  onSaved: () => void;
}

/** Goods that are sold too cheaply earn no points. */
export const DiscountNoScoreItem = observer(function DiscountNoScoreItem(props: Props) {
  const { settings, isReady, onSaved } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { systemParam } = stores.commonStore;
  const isOn = systemParam[SWITCH] === '1';
  const mayEdit = isReady && canEditScoreRules();

  async function save(code: string, val: string) {
    await settings.saveParameter(code, val, 'shop');
    await changeParameters('systemParam', { [code]: val });
    onSaved();
  }

  /** What the page shows as the standard has to be known to whoever counts the points. */
  async function turn(next: boolean) {
    if (next && !systemParam[LIMIT]) await save(LIMIT, STANDARD);
    await save(SWITCH, next ? '1' : '0');
  }

  return (
    <>
      <FormSwitchCell
        title={t('discountNoScore')}
        value={isOn}
        readOnly={!mayEdit}
        onValueChange={(next) => turn(next).catch(showError)}
      />
      {isOn ? (
        <View style={styles.row}>
          <Text style={styles.title}>{t('discountNoScoreLimit')}</Text>
          <DiscountField
            title={t('discountNoScoreLimit')}
            style={styles.field}
            editable={mayEdit}
            value={times(systemParam[LIMIT] || STANDARD, 100)}
            onChange={(percent) => {
              if (!(percent > 0 && percent <= 100)) throw new Error(t('scoreRateRange'));
              return save(LIMIT, String(divide(percent, 100)));
            }}
          />
        </View>
      ) : null}
    </>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingLeft: 16,
      paddingRight: 16,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    title: text.body,
    field: { width: 70, marginLeft: 'auto' },
  });
}
