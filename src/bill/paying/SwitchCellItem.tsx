import { StyleSheet } from 'react-native';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { Switch } from '../../components/form/Switch';
import { Touchable } from '../../components/form/Touchable';
import { openHelpDoc } from '../../components/guide/openHelpDoc';
import { IconFont } from '../../components/icons/IconFont';
import { AppAlert } from '../../components/popup/AppAlert';
import { useTheme } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';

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

  const explain = () => (docId ? openHelpDoc(docId) : AppAlert.alert(title, hintMessage));

  return (
    <ListViewTextArrowCell
      style={styles.row}
      title={title}
      subTitle={
        hintMessage || docId ? (
          <Touchable hitSlop={10} accessibilityLabel={t('hint')} onPress={explain}>
            <IconFont name="ic_tips" size={15} color={colors.qk_tertiaryInfoColor} />
          </Touchable>
        ) : undefined
      }
      subTitleViewStyle={styles.tip}
      tapEnable={false}
      arrowHidden
      accessoryView={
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
  row: { paddingRight: 16 },
  tip: { marginLeft: 6 },
});
