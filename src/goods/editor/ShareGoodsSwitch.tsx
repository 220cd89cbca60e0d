import type { ComponentProps } from 'react';
import { Text } from 'react-native';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { useTheme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

type Props = Pick<ComponentProps<typeof FormSwitchCell>, 'value' | 'editable' | 'onValueChange'>;

/** New goods are their shop's own: whoever leaves it at that reads here that no other one can sell them. */
export function ShareGoodsSwitch(props: Props) {
  const { note } = texts(useTheme());
  return (
    <FormSwitchCell
      {...props}
      title={t('shareGoods')}
      hintMessage={t('shareGoodsTip')}
      subTitleView={props.value ? null : <Text style={note}>{t('soldOnlyHere')}</Text>}
    />
  );
}
