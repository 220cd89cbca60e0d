/*
 * Prepares a message of the home page and shows it as a popup. prepareMessage picks the picture,
 * completes a web address and measures the picture, then returns a function that opens the popup
 * at once and records that it was shown. MessageView draws one of three forms: a web page, a
 * poster that is a button as a whole, or a picture with words and a button. A press closes the
 * popup first and then follows the link through openMessageLink.
 */
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { FormFooter } from '../../../components/form/FormFooter';
import { Touchable } from '../../../components/form/Touchable';
import { PopupHost } from '../../../components/popup/PopupHost';
import { showError } from '../../../components/popup/showError';
import { setAlertTimesByType } from '../../../components/reminder/alertRules';
import { ReminderFrame } from '../../../components/reminder/ReminderFrame';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { AppMarketConfig } from '../../../core/market/AppMarketConfig';
import { t } from '../../../core/texts/i18n';
import { track } from '../../../core/usage/track';
import { withMarketFields } from '../../../marketing/openMarketPage';
import { imageSize } from '../../../platform/imageSize';
import { Picture } from '../../../platform/Picture';
import { stillness } from '../../../platform/stillness';
import { WebPage } from '../../../platform/WebPage';
import { fitCampPoster } from '../poster/fitCampPoster';
import { type HomeMessage, type MessageContent, MessageType } from './HomeMessage';
import { openMessageLink } from './openMessageLink';

/**
 * Only the proportion counts for the drawing of words with a picture; a poster hands both numbers
 * to fitCampPoster.
 */
interface Size {
  width: number;
  height: number;
}

interface Props {
  message: HomeMessage;
  /** Of its picture, where that could be read. */
  size?: Size;
}

/**
 * Caps the popup on wide windows: 80 percent of 375 is 300, but a window of 1000 gets 400 instead
 * of 800.
 */
const MAX_WIDTH = 400;
/**
 * Stands in where there is no picture or its size couldn't be read, so the proportions below can
 * still be worked out.
 */
const USUAL_PICTURE = { width: 300, height: 195 };
/**
 * Height for a width of 1 when the message names none: a page 300 wide becomes about 400 high.
 */
const PAGE_SCALE = 1.333;

function MessageView({ message, size = USUAL_PICTURE }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const window = useWindowDimensions();
  const { msgType, msg, mainBtn, subBtn } = message;
  const { mainTitle, mainText, background, backgroundColor, webUrl, hwScale = PAGE_SCALE } = msg;
  const width = Math.min(window.width * 0.8, MAX_WIDTH);
  const maxHeight = window.height * 0.8;
  // Takes the close function of the frame and gives the handler of the button. The link is
  // followed only after closing has finished, so the popup doesn't lie over the new page. A
  // failure of either step ends in showError.
  const follow = (close: () => Promise<void>) => () =>
    close()
      .then(() => openMessageLink(msg))
      .catch(showError);

  if (msgType === MessageType.webPage) {
    // The window limits the height: at a width of 300 the usual scale asks for about 400, but a
    // window 450 high allows 360.
    const height = Math.min(width * hwScale, maxHeight);
    return (
      <ReminderFrame
        msgType={msgType}
        width={width}
        canWait={subBtn?.show ?? true}
        waitText={subBtn?.text}
      >
        {() => (
          <View style={[styles.box, { height }]}>
            <WebPage url={webUrl ?? ''} playsInline />
          </View>
        )}
      </ReminderFrame>
    );
  }
  if (msgType === MessageType.poster) {
    // The frame takes the fitted width, not the one worked out above, so that it matches the
    // picture.
    const fitted = fitCampPoster(size.width, size.height, width, maxHeight);
    return (
      <ReminderFrame msgType={msgType} width={fitted.width}>
        {(close) => (
          <Touchable
            role="button"
            aria-label={mainTitle || t('viewDetails')}
            onPress={follow(close)}
          >
            <Picture source={{ uri: background }} style={[styles.poster, fitted]} />
          </Touchable>
        )}
      </ReminderFrame>
    );
  }
  // Keeps the proportion at the popup's width: a picture of 600 by 200 becomes 100 high when drawn
  // 300 wide.
  const pictureHeight = (width * size.height) / size.width;
  return (
    <ReminderFrame
      msgType={msgType}
      width={width}
      canWait={subBtn?.show ?? msgType === MessageType.text}
      waitText={subBtn?.text}
    >
      {(close) => (
        <View style={[styles.box, { maxHeight }]}>
          {background ? (
            <Picture
              source={{ uri: background }}
              resizeMode="stretch"
              style={{ width, height: pictureHeight, backgroundColor }}
            />
          ) : null}
          <ScrollView style={styles.words} contentContainerStyle={styles.content}>
            {mainTitle ? (
              <Text role="heading" style={styles.title}>
                {mainTitle}
              </Text>
            ) : null}
            {mainText ? <Text style={styles.text}>{mainText}</Text> : null}
          </ScrollView>
          <FormFooter text={mainBtn?.text || t('viewDetails')} onClick={follow(close)} />
        </View>
      )}
    </ReminderFrame>
  );
}

/** Who asked his device for less motion gets the still picture, where there is one. */
function pictureOf({ background, background2 }: MessageContent) {
  // Two conditions must hold before motion matters: there is a still picture, and the usual one is
  // a GIF. Otherwise the usual one is taken, whatever the device asks for.
  if (!background2 || !background?.includes('.gif')) return background;
  return stillness.isWanted ? background2 : background;
}

/** Gives what shows a message, with all that it needs at hand; nothing for one that can't be shown. */
export async function prepareMessage(message: HomeMessage) {
  const { id, msgType, alertRules, effectiveDateEnd } = message;
  // A copy, so the still picture and the completed address don't change the message that was
  // passed in.
  const msg = { ...message.msg, background: pictureOf(message.msg) };
  if (!Object.values<number>(MessageType).includes(msgType)) return;
  if (msgType === MessageType.webPage) {
    // A web page without an address has nothing to show, so the caller gets undefined instead of a
    // function.
    if (!msg.webUrl) return;
    // Done now and not on opening, because the returned function has no await and shows the popup
    // immediately.
    if (msg.isMkt === 1) msg.webUrl = await withMarketFields(msg.webUrl);
  }
  // A picture that can't be measured doesn't stop the message: the size stays undefined and
  // MessageView takes the usual one.
  const size = msg.background ? await imageSize(msg.background).catch(() => undefined) : undefined;
  // Nothing is shown or counted until the caller runs this, so he may hold it back for a fitting
  // moment.
  return () => {
    PopupHost.show(<MessageView message={{ ...message, msg }} size={size} />, {
      unique: true,
      maskClosable: false,
    });
    // Counted here and not during preparation, so a message that was never opened doesn't use up
    // its showings.
    setAlertTimesByType(id, alertRules, effectiveDateEnd);
    const { key } = msg;
    // Without a key the step is made of id and type: message 7 of type 2 is tracked as 7-2.
    track('UA_ALERT', { step: key ?? `${id}-${msgType}` });
    // The part before the first hyphen is the category, so a key like sale-spring is sent under
    // sale. A message without a key isn't sent.
    if (key) AppMarketConfig.uploadEvent(key.split('-')[0], key, key);
  };
}

/**
 * The words don't grow, so a short text leaves no gap above the button. The box hides what passes
 * its rounded corners, which cuts the picture to the same shape.
 */
function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      overflow: 'hidden',
      borderRadius: 16,
      backgroundColor: theme.colors.qk_popupPrimaryBackgroundColor,
    },
    poster: { borderRadius: 16 },
    words: { flexGrow: 0 },
    content: { gap: 12, paddingTop: 20, paddingHorizontal: 20 },
    title: { ...text.title, textAlign: 'center' },
    text: { ...text.body, textAlign: 'center' },
  });
}
