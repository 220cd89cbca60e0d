import { StyleSheet, TouchableOpacity } from 'react-native';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { Switch } from '../../components/form/Switch';
import { IconFont } from '../../components/icons/IconFont';
import { AppAlert } from '../../components/popup/AppAlert';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { useTheme } from '../../components/theme/ThemeKit';
import { AppConfig } from '../../core/AppConfig';
import { t } from '../../core/i18n';
import { navigationRef } from '../../navigation/navigationRef';

interface Props {
  title?: string;
  value?: boolean;
  readonly?: boolean;
  onValueChange?: (value: boolean) => void;
  hintMessage?: string;
  /** A help document, which goes before the message. */
  docId?: string;
}

/** A switch, on request with an explanation. */
export function SwitchCellItem(props: Props) {
  const { title = '', value = false, readonly = false, onValueChange, hintMessage, docId } = props;
  const { colors } = useTheme();

  function explain() {
    if (!docId) return AppAlert.alert(title, hintMessage);
    const url = `${AppConfig.commonWebDocUrl}helpCenter/doc/${docId}`;
    navigationRef.navigate('WebScreen', { url });
  }

  return (
    <ListViewTextArrowCell
      style={styles.row}
      title={title}
      subTitle={
        hintMessage || docId ? (
          <TouchableOpacity hitSlop={10} accessibilityLabel={t('hint')} onPress={explain}>
            <IconFont name="ic_tips" size={15} color={colors.qk_tertiaryInfoColor} />
          </TouchableOpacity>
        ) : undefined
      }
      subTitleViewStyle={styles.tip}
      tapEnable={false}
      arrowHidden
      accessaryView={
        <Switch
          accessibilityLabel={title}
          value={value}
          disabled={readonly}
          onValueChange={onValueChange}
        />
      }
    />
  );
}

const styles = StyleSheet.create({
  row: { paddingRight: 19 * ScreenScale.marginScale() },
  tip: { marginLeft: 6 },
});
