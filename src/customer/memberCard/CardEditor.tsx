import { observer } from 'mobx-react-lite';
import { Image, StyleSheet, Text, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { Touchable } from '../../components/form/Touchable';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { IconFont } from '../../components/icons/IconFont';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { pickImages } from '../../components/picture/pickImages';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { AppAlert } from '../../components/popup/AppAlert';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { longestName } from '../../core/texts/longestName';
import type { WechatApp } from '../card/memberCardApi';
import type { CardModel, DefaultCardModel } from './CardModel';
import { getVipCardNameLockTip } from './cardRules';
import { templateSize } from './duoCardGeometry';
import { resolveWechatAppName, shouldShowWechatAppSelector } from './wechatApps';

const LOGO = { width: 300, height: 300 };
const BACKGROUND = { width: 630, height: 380 };
const MOST_CHARACTERS = 12;

interface Props {
  card: DefaultCardModel;
  templates: CardModel[];
  apps: WechatApp[];
  app?: WechatApp;
  onApp: (index: number) => void;
  /** The card stands on another background. */
  onCard: (card: DefaultCardModel) => void;
}

/** What of a membership card somebody can choose. */
export const CardEditor = observer(function CardEditor(props: Props) {
  const { card, templates, apps, app, onApp, onCard } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { width } = useLayout();
  const size = templateSize(Math.min(width, 700));
  const lock = getVipCardNameLockTip(card);

  async function pickLogo() {
    const [localLogoFile] = await pickImages({ cropping: LOGO });
    if (localLogoFile) card.change({ localLogoFile });
  }

  async function pickBackground() {
    const [lModelDocId] = await pickImages({ cropping: BACKGROUND });
    if (lModelDocId) card.change({ lModelDocId, modelId: undefined });
  }

  const chooseApp = () =>
    ActionSheet.showActionSheetWithOptions(
      {
        title: t('selectedHintPrefix'),
        options: apps.map(({ name }) => name),
        cancelText: t('cancel'),
      },
      (index) => index >= 0 && onApp(index),
    );

  return (
    <View>
      <NewbieTaskWrapper taskStepKey="createVipCardEditName">
        <FormEditorCell
          title={t('vipCardNameLabel')}
          required
          maxLength={longestName(MOST_CHARACTERS)}
          value={card.shopName}
          placeholder={t('vipCardNamePlaceholder', { num: longestName(MOST_CHARACTERS) })}
          onPress={lock ? () => AppAlert.alert(lock) : undefined}
          onValueChange={(shopName) => card.change({ shopName })}
        />
      </NewbieTaskWrapper>
      <SeparatorLine />
      <NewbieTaskWrapper taskStepKey="createVipCardEditLogo">
        <FormEditorCell
          title={t('vipCardAvatar')}
          required
          placeholder={card.hasLogo ? '' : t('pleaseUpload')}
          accessoryView={
            card.hasLogo ? <Image style={styles.logo} source={card.shopLogo} /> : undefined
          }
          onPress={pickLogo}
        />
      </NewbieTaskWrapper>
      {shouldShowWechatAppSelector(apps) ? (
        <FormEditorCell
          title={t('wechatApp')}
          required={!card.id}
          value={resolveWechatAppName(apps, app, card.appId)}
          placeholder={t('selectedHintPrefix')}
          readOnly={Boolean(card.id)}
          onPress={card.id ? undefined : chooseApp}
        />
      ) : null}
      <Text style={styles.heading}>{t('selectVipCardTemplate')}</Text>
      <View style={styles.templates}>
        {templates.map((template) => (
          <Touchable
            key={template.id}
            style={[styles.template, size, card.modelId === template.id && styles.chosen]}
            accessibilityRole="button"
            accessibilityLabel={`${t('selectVipCardTemplate')} ${Math.abs(template.id ?? 0)}`}
            onPress={() => {
              onCard(card.on(template));
              NewbieTaskManager.shared().report('createVipCardEditBg');
            }}
          >
            <Image style={StyleSheet.absoluteFill} source={template.bg} />
          </Touchable>
        ))}
        <NewbieTaskWrapper taskStepKey="createVipCardEditBg" isAbove>
          <Touchable
            style={[styles.template, styles.own, size]}
            accessibilityRole="button"
            onPress={pickBackground}
          >
            <View style={styles.camera}>
              <IconFont name="ic_image" size={18} color="#666666" />
            </View>
            <Text style={styles.ownText}>{t('customTemplate')}</Text>
          </Touchable>
        </NewbieTaskWrapper>
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    logo: { width: 40, height: 40, borderRadius: 20 },
    heading: { ...text.heading, marginTop: 16, marginHorizontal: 20 },
    templates: { flexDirection: 'row', flexWrap: 'wrap', gap: 16, padding: 20 },
    template: {
      overflow: 'hidden',
      borderRadius: 10,
      borderWidth: 2,
      borderColor: 'transparent',
    },
    chosen: { borderColor: colors.qk_primaryColor },
    own: {
      alignItems: 'center',
      justifyContent: 'center',
      gap: 6,
      backgroundColor: colors.qk_primaryFillColor,
    },
    camera: {
      width: 36,
      height: 36,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 18,
      backgroundColor: '#FFFFFF',
    },
    ownText: text.note,
  });
}
