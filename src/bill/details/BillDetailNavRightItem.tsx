import { StyleSheet, Text, View } from 'react-native';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont, type IconFontProps } from '../../components/icons/IconFont';
import { ModalDropdown } from '../../components/popup/ModalDropdown';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface MenuOption<Type> {
  type: Type;
  title: string;
  iconConfig: IconFontProps;
}

interface Props<Type> {
  options: MenuOption<Type>[];
  onSelect: (type: Type) => void;
}

/** The menu of a saved bill; nothing where there is nothing to choose. */
export function BillDetailNavRightItem<Type>({ options, onSelect }: Props<Type>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  if (!options.length) return null;
  return (
    <ModalDropdown
      options={options}
      dropdownStyle={styles.menu}
      onSelect={(_index, option) => onSelect(option.type)}
      renderRow={(option) => (
        <View style={styles.row}>
          <IconFont {...option.iconConfig} size={18} color={colors.qk_primaryInfoColor} />
          <Text style={styles.text}>{option.title}</Text>
        </View>
      )}
    >
      <View style={styles.button} accessibilityLabel={t('more')}>
        <IconFont {...IconConfigs.menuMore} color={colors.qk_primaryInfoColor} />
        <Text style={styles.more}>{t('more')}</Text>
      </View>
    </ModalDropdown>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    menu: { minWidth: 150 },
    row: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 14,
    },
    text: text.value,
    button: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
    more: text.caption,
  });
}
