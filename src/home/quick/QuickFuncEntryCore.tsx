import { observer } from 'mobx-react-lite';
import { useContext, useEffect } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import {
  GradientColors,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { useDuoDisplay } from '../../duo/useDuoDisplay';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { menuTargets } from '../drawer/menuTargets';
import { canShowTenlo } from './canShowTenlo';
import { QuickFuncTile } from './QuickFuncTile';
import { QuickFuncView } from './QuickFuncView';

const { incomeExpenses } = menuTargets;

interface Props {
  navigation: ScreenProps['navigation'];
}

export function openQuickFunctions(navigation: ScreenProps['navigation']) {
  PopupHost.show(<QuickFuncMenu navigation={navigation} />, {
    unique: true,
    animationIn: 'slideInUp',
    animationOut: 'slideOutDown',
    containerStyle: { justifyContent: 'flex-end' },
  });
}

/** The one button that floats above the home screen. The rail has it too. */
export const QuickFuncEntryCore = observer(function QuickFuncEntryCore({ navigation }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  if (useDuoDisplay().railWidth > 0) return null;
  return (
    <TouchableOpacity
      role="button"
      aria-label={t('quickFunctions')}
      style={[styles.entry, { bottom: bottom + 24 }]}
      onPress={() => openQuickFunctions(navigation)}
    >
      <IconFont
        name="kuaijiegongneng-quanbu"
        size={24}
        color="#FFFFFF"
        circle
        viewSize={50}
        backgroundColor={colors.gradientColor}
      />
    </TouchableOpacity>
  );
});

const QuickFuncMenu = observer(function QuickFuncMenu({ navigation }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const popup = useContext(PopupContext);
  const { quickFuncStore } = stores;

  useEffect(() => {
    stores.quickFuncStore.renewFavorites();
  }, []);

  function open(name: string) {
    popup.close();
    navigation.navigate(name);
  }

  return (
    <View style={styles.menu}>
      <View style={styles.titleBar}>
        <Text role="heading" style={styles.title}>
          {t('quickFunctions')}
        </Text>
        <Touchable role="button" hitSlop={10} onPress={() => open('QuickFuncOrderScreen')}>
          <Text style={styles.edit}>{t('edit')}</Text>
        </Touchable>
      </View>
      <ScrollView contentContainerStyle={styles.tiles}>
        <QuickFuncView
          navigation={navigation}
          items={quickFuncStore.favorites}
          dismissHandler={popup.close}
          first={
            canShowTenlo() ? (
              <QuickFuncTile
                text={t('AiAssistant')}
                label="Tenlo"
                iconName="ic_assistant"
                iconBackgroundColor={colors.gradientColor}
                onPress={() => open('AiAssistant')}
              />
            ) : null
          }
        >
          <QuickFuncTile
            text={t('allFunctions')}
            iconName="kuaijiegongneng-quanbu"
            iconBackgroundColor={colors.qk_grayTagColor}
            onPress={() => open('QuickFuncListScreen')}
          />
          {PermissionSvc.hasPermission(incomeExpenses.right) ? (
            <QuickFuncTile
              text={t(incomeExpenses.title)}
              iconName="statements"
              iconBackgroundColor={GradientColors.green}
              onPress={() => open(incomeExpenses.screen)}
            />
          ) : null}
          {/* The last one, so that it pushes none away from where a finger knows it. */}
          {quickFuncStore.hasTodo ? (
            <QuickFuncTile
              text={t('todoCentre')}
              iconName="daiban-danju"
              iconBackgroundColor={colors.qk_redTagColor}
              onPress={() => open('TodoListScreen')}
            />
          ) : null}
        </QuickFuncView>
      </ScrollView>
      <TouchableOpacity
        role="button"
        style={[styles.close, { paddingBottom: bottom, height: 50 + bottom }]}
        onPress={popup.close}
      >
        <Text style={styles.closeText}>{t('关闭')}</Text>
      </TouchableOpacity>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    entry: {
      position: 'absolute',
      right: 15,
      borderRadius: 25,
      boxShadow: '0 4px 12px #00000033',
    },
    menu: {
      flexShrink: 1,
      width: '100%',
      borderTopLeftRadius: 16,
      borderTopRightRadius: 16,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    titleBar: {
      height: 44,
      marginTop: 4,
      paddingHorizontal: 16,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
    },
    title: text.heading,
    edit: text.link,
    tiles: { minHeight: 180, paddingHorizontal: 8, paddingBottom: 12 },
    close: {
      alignItems: 'center',
      justifyContent: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_popBorderColor,
    },
    closeText: { ...text.name, color: colors.qk_secondaryInfoColor },
  });
}
