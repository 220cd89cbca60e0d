import { StyleSheet, Text, View } from 'react-native';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import { ModalDropdown } from '../../components/popup/ModalDropdown';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { type CopyAsOption, copyAsOptionsLabelI18nKeys } from './BillCopyAsOptions';

interface Props {
  options: CopyAsOption[];
  onSelect: (option: CopyAsOption) => void;
}

/** Makes a bill of another kind from a saved one. */
export function SaleBillCopyAs({ options, onSelect }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  if (!options.length) return null;
  return (
    <ModalDropdown
      options={options}
      onSelect={(_index, option) => onSelect(option)}
      renderRow={(option) => (
        <Text style={styles.text}>{t(copyAsOptionsLabelI18nKeys[option])}</Text>
      )}
    >
      <View style={styles.button}>
        <IconFont {...IconConfigs.copy} color={colors.qk_primaryInfoColor} />
        <Text style={styles.caption}>{t('copyAs')}</Text>
      </View>
    </ModalDropdown>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    text: { ...text.value, paddingHorizontal: 16, paddingVertical: 12 },
    button: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
    caption: text.caption,
  });
}
