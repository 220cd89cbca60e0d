/*
 * Draws the cards that are not bound to the printer's or the scanner's own steps, and defines the
 * props that the setup's bodies share. Each card that acts gets the whole `setup` and answers a
 * press by calling the session to go on, `setup.leave()` to go away or the mini program to hand
 * over. SetupBody decides when a card is mounted, so none checks the phase itself.
 */
import { observer } from 'mobx-react-lite';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { t } from '../../core/texts/i18n';
import type { CloudDeviceSetup } from './CloudDeviceSetup';
import { openSetupMiniProgram } from './openSetupMiniProgram';
import { Card, Hint, SecondaryButton, TextAction, Title, Waiting } from './pieces';

export interface BodyProps {
  setup: CloudDeviceSetup;
}

/** The way out where the application can't do it. */
export const Fallback = ({ setup }: BodyProps) => (
  <TextAction
    text="cloudNetConfigUseWechat"
    onPress={() => openSetupMiniProgram(setup.session.input)}
  />
);

export const Registering = () => (
  <Card>
    <Waiting text="cloudNetConfigRegistering" />
  </Card>
);

export const CheckingOnline = () => (
  <Card>
    <Waiting text="cloudNetConfigCheckingEntryOnline" />
  </Card>
);

/** Nobody may set the device up for a shop that he has left. */
export const ContextChanged = ({ setup }: BodyProps) => (
  <Card>
    <Hint>{t('cloudNetConfigContextChanged')}</Hint>
    <ConfirmButton title={t('back')} onPress={() => setup.leave()} />
  </Card>
);

/**
 * Neither button assumes an answer: the first repeats the check, the second goes on without one.
 */
export const StatusUnknown = ({ setup: { session } }: BodyProps) => (
  <Card>
    <Title>{t('cloudNetConfigEntryOnlineUnknown')}</Title>
    <Hint>{t('cloudNetConfigEntryOnlineUnknownHint')}</Hint>
    <ConfirmButton
      title={t('cloudNetConfigDetectAgain')}
      onPress={() => session.retryEntryOnlineCheck()}
    />
    <SecondaryButton
      text="cloudNetConfigContinue"
      onPress={() => session.continueAfterUnknownStatus()}
    />
  </Card>
);

/**
 * The mini program is the main button here, so the Fallback link, which opens the same one, is
 * left out.
 */
export const Unsupported = ({ setup }: BodyProps) => (
  <Card>
    <Title isError>{t('cloudNetConfigUnsupported')}</Title>
    <ConfirmButton
      title={t('goToConfigureNetwork')}
      onPress={() => openSetupMiniProgram(setup.session.input)}
    />
    <SecondaryButton text="back" onPress={() => setup.leave()} />
  </Card>
);

/**
 * An observer because it reads the failure from the session itself; a failure without detail shows
 * the title alone above the buttons.
 */
export const RegisterFailed = observer(function RegisterFailed({ setup }: BodyProps) {
  const { session } = setup;
  return (
    <Card>
      <Title isError>{t('cloudNetConfigRegisterFailed')}</Title>
      {session.failure?.detail ? <Hint>{session.failure.detail}</Hint> : null}
      <ConfirmButton title={t('retry')} onPress={() => session.retryRegister()} />
      <Fallback setup={setup} />
    </Card>
  );
});

/**
 * Printers get their button for waiting on from PrinterFooter, so it is left out here to avoid a
 * second one. Restarting asks the session to keep the Wi-Fi password for printers only.
 */
export const VerifyTimeout = ({ setup }: BodyProps) => {
  const { session, isPrinter } = setup;
  return (
    <Card>
      <Title>{t('cloudNetConfigVerifyTimeout')}</Title>
      <Hint>{t('cloudNetConfigVerifyTimeoutHint')}</Hint>
      {isPrinter ? null : (
        <ConfirmButton
          title={t('cloudNetConfigContinueWaiting')}
          onPress={() => session.continueWaiting()}
        />
      )}
      <SecondaryButton
        text="cloudNetConfigRestart"
        onPress={() => session.restart({ keepWifiPassword: isPrinter })}
      />
      <SecondaryButton text="back" onPress={() => setup.leave()} />
    </Card>
  );
};
