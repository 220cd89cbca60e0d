import { useContext } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../components/form/Touchable';
import { PopupContext } from '../components/popup/ModalContainer';
import { PopupHost } from '../components/popup/PopupHost';
import { ScreenScale } from '../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { t } from '../core/texts/i18n';
import type { ShopTemplate, TemplateSection } from './Print3TemplateManager';

interface Props {
  templates: TemplateSection[];
  onSelectTemplate(template: ShopTemplate): void;
}

/** Asks which printer prints. */
export function ModelView({ templates, onSelectTemplate }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const width = ScreenScale.useGlobalModalWidth();

  function choose(template: ShopTemplate) {
    onSelectTemplate(template);
    popup.close();
  }

  return (
    <View style={[styles.panel, { width }]}>
      <View style={styles.header}>
        <Text style={styles.title}>{t('selPrinter')}</Text>
      </View>
      <ScrollView style={styles.list}>
        {templates.map(({ title, data }) => (
          <View key={title}>
            <Text style={styles.section}>{title}</Text>
            {data.map((template) => (
              <Touchable
                key={template.id}
                accessibilityRole="button"
                style={styles.row}
                onPress={() => choose(template)}
              >
                <Text style={styles.name} numberOfLines={2}>
                  {template.name}
                </Text>
                <View style={styles.button}>
                  <Text style={styles.buttonText}>{t('print')}</Text>
                </View>
              </Touchable>
            ))}
          </View>
        ))}
      </ScrollView>
      <Touchable style={styles.cancel} accessibilityRole="button" onPress={() => popup.close()}>
        <Text style={styles.cancelText}>{t('cancel')}</Text>
      </Touchable>
    </View>
  );
}

/** Gives the chosen template, or nothing when the user goes back. */
export const chooseTemplate = (templates: TemplateSection[]) =>
  new Promise<ShopTemplate | undefined>((resolve) => {
    PopupHost.show(<ModelView templates={templates} onSelectTemplate={resolve} />, {
      unique: true,
      maskClosable: false,
      onModalDidHidden: () => resolve(undefined),
    });
  });

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    panel: {
      borderRadius: 8,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    header: { height: 44, alignItems: 'center', justifyContent: 'center' },
    title: text.heading,
    list: { maxHeight: 360 },
    section: { ...text.note, paddingHorizontal: 16, paddingTop: 12, paddingBottom: 4 },
    row: {
      minHeight: 48,
      paddingHorizontal: 16,
      paddingVertical: 6,
      flexDirection: 'row',
      alignItems: 'center',
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_popBorderColor,
    },
    name: { ...text.body, flex: 1, marginRight: 12 },
    button: {
      height: 28,
      paddingHorizontal: 14,
      borderRadius: 14,
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
      justifyContent: 'center',
    },
    buttonText: text.caption,
    cancel: { height: 48, alignItems: 'center', justifyContent: 'center' },
    cancelText: { ...text.name, color: colors.qk_primaryColor },
  });
}
