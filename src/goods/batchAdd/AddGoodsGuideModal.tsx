import { useState } from 'react';
import { Pressable, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { FuncIcon } from '../../components/icons/FuncIcon';
import { IconFont } from '../../components/icons/IconFont';
import { Tick } from '../../components/icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';

interface OptionProps {
  icon: React.ReactNode;
  title: string;
  subTitle: string;
  isNew?: boolean;
  onPress: () => void;
}

/** One way to add goods. */
export function OptionItemView({ icon, title, subTitle, isNew, onPress }: OptionProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.option}
      accessibilityRole="button"
      accessibilityLabel={title}
      onPress={onPress}
    >
      {icon}
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text style={styles.name}>{title}</Text>
          {isNew ? <Text style={styles.badge}>NEW</Text> : null}
        </View>
        <Text style={styles.note}>{subTitle}</Text>
      </View>
    </TouchableOpacity>
  );
}

/** Offers the ways to add goods, until the user has had enough of it. */
export function AddGoodsGuideModal({ navigation }: ScreenProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [isHidden, setIsHidden] = useState(false);

  function hide() {
    setIsHidden(!isHidden);
    LocalSettings.setLocalSettingByKey(
      LocalEventKeys.hideAddGoodsMethodGuide,
      isHidden ? '0' : '1',
    );
  }

  return (
    <View style={styles.page}>
      <Pressable style={StyleSheet.absoluteFill} accessible={false} onPress={navigation.goBack} />
      <View style={styles.panel}>
        <View style={styles.head}>
          <Text style={styles.title}>{t('addGoodsWays')}</Text>
          <Touchable
            style={styles.close}
            hitSlop={10}
            accessibilityRole="button"
            accessibilityLabel={t('close')}
            onPress={() => navigation.goBack()}
          >
            <IconFont name="ic_close" size={16} color={colors.qk_secondaryInfoColor} />
          </Touchable>
        </View>
        <OptionItemView
          icon={<FuncIcon name="shouye-huopin" backgroundColor={colors.qk_primaryButtonColor} />}
          title={t('addOneGoods')}
          subTitle={t('addOneGoodsNote')}
          onPress={() => navigation.replace('GoodsEditScreen', { type: 'add' })}
        />
        <OptionItemView
          icon={<FuncIcon name="shouye-huopin" backgroundColor="#3D7FFF" />}
          title={t('batchAddGoods')}
          subTitle={t('batchAddGoodsNote')}
          isNew
          onPress={() => navigation.replace('BatchAddGoodsScreen')}
        />
        <TouchableOpacity
          style={styles.hide}
          accessibilityRole="checkbox"
          aria-checked={isHidden}
          onPress={hide}
        >
          <Tick isOn={isHidden} size={16} />
          <Text style={styles.note}>{t('dontShowAgain')}</Text>
        </TouchableOpacity>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: '#00000066' },
    panel: {
      width: '86%',
      maxWidth: 420,
      paddingBottom: 8,
      borderRadius: 14,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    head: { height: 52, justifyContent: 'center' },
    title: { ...text.heading, textAlign: 'center' },
    close: { position: 'absolute', right: 16 },
    option: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      marginHorizontal: 16,
      marginBottom: 12,
      padding: 12,
      borderRadius: 10,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    texts: { flex: 1, gap: 4 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    name: text.value,
    badge: {
      ...text.caption,
      flexShrink: 0,
      paddingHorizontal: 6,
      borderRadius: 8,
      overflow: 'hidden',
      color: '#FFFFFF',
      backgroundColor: colors.qk_primaryButtonColor,
    },
    note: text.note,
    hide: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 6,
    },
  });
}
