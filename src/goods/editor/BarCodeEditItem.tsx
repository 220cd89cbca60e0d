import { View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { jumpToScan } from '../../components/scan/jumpToScan';
import { useTheme } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';

interface Props {
  title?: string;
  value?: string;
  readonly?: boolean;
  maxLength?: number;
  onValueChange: (text: string) => void;
  hint?: string;
}

/** A row for a barcode, which is typed or scanned. */
export function BarCodeEditItem(props: Props) {
  const { title = '', value = '', readonly = false, onValueChange } = props;
  const { hint = t('pleaseInputCode'), maxLength } = props;
  const { colors } = useTheme();

  const scan = () =>
    jumpToScan({
      params: {
        didReceivedData(code, done) {
          done(false);
          onValueChange(code);
        },
      },
    });

  if (readonly) return <FormEditorCell readOnly title={title} value={value} />;
  return (
    <FormEditorCell
      title={title}
      value={value}
      placeholder={hint}
      maxLength={maxLength}
      onValueChange={(text) => onValueChange(text.trim())}
      accessoryView={
        <View style={{ marginLeft: 10 }}>
          <Touchable
            hitSlop={10}
            accessibilityRole="button"
            accessibilityLabel={`${t('scan')} ${title}`}
            onPress={scan}
          >
            <IconFont name="ic_scan" size={18} color={colors.qk_primaryInfoColor} />
          </Touchable>
        </View>
      }
    />
  );
}
