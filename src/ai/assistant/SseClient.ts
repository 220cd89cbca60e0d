/*
 * Holds one event stream to the gateway and turns what arrives into calls on SseCallbacks. Three
 * events about the session are handled in start itself; the others go by name through HANDLERS.
 * The listener is kept after an ordinary break, while a refusal or a superseded or invalid session
 * ends it through stop.
 */
import { listenToServer, type ServerEvent } from '../../platform/eventStream';
import {
  applyRefreshedSessionId,
  clearRefreshedSessionId,
  connParams,
  gatewayUrl,
  hasConnParams,
  toQuery,
} from './assistantConnection';
import type { AssistantEvent, LinkState, StepEvent } from './assistantTypes';

export interface SseCallbacks {
  onLinkState(state: LinkState): void;
  /** `at`: the server's time. */
  onConnected(details: { displayName?: string; at?: string }): void;
  onSessionRefreshed(): void;
  onSuperseded(): void;
  /** `since`: the time of the newest message that the window had. */
  onReconnected(since: number): void;
  onAccepted(event: AssistantEvent & { localId?: string }): void;
  onTyping(event: AssistantEvent): void;
  onAgentStep(event: StepEvent): void;
  onReplyDelta(event: AssistantEvent & { chunk?: string }): void;
  onMessage(event: AssistantEvent & { text?: string; at?: string }): void;
  onMessageCard(event: AssistantEvent & { title?: string; rows?: unknown }): void;
  onServerError(event: AssistantEvent & { message?: string }): void;
  onSessionInvalid(): void;
}

/**
 * satisfies checks that each value names a callback but keeps the exact names for the lookup in
 * onEvent. An error here is an event that the server sent, not a broken connection.
 */
const HANDLERS = {
  connected: 'onConnected',
  accepted: 'onAccepted',
  typing: 'onTyping',
  agent_step: 'onAgentStep',
  agent_reply_delta: 'onReplyDelta',
  message: 'onMessage',
  message_card: 'onMessageCard',
  error: 'onServerError',
} satisfies Record<string, keyof SseCallbacks>;

/**
 * Broken JSON and null both become an empty object, so reading a field gives undefined instead of
 * throwing.
 */
const parse = (data: string) => {
  try {
    return JSON.parse(data) ?? {};
  } catch {
    return {};
  }
};

/** Hears what the gateway tells about the answers, also after the connection broke. */
export class SseClient {
  /**
   * 0 means no message yet. stop doesn't reset it, so a later start still reports where to resume.
   */
  private since = 0;
  private end = () => {};

  start(callbacks: SseCallbacks) {
    this.stop();
    if (!hasConnParams()) {
      callbacks.onLinkState('disconnected');
      return;
    }
    // Stops first, so a callback that calls start again doesn't have its new stream ended.
    const leave = (state: LinkState) => {
      this.stop();
      callbacks.onLinkState(state);
    };
    callbacks.onLinkState('connecting');
    this.end = listenToServer({
      address() {
        const { baseUrl, sn } = connParams();
        return `${gatewayUrl() || baseUrl.replace(/\/+$/, '')}/events?${toQuery({ sn })}`;
      },
      // A function, so a call after a refresh reads the new id.
      headers: () => ({ 'X-Session-Id': connParams().sessionId }),
      onOpen: () => {
        callbacks.onLinkState('open');
        if (this.since) callbacks.onReconnected(this.since);
      },
      onEnd: (status) => {
        // Whoever may not ask at all is told so when he tries.
        if (status === 403) return leave('disconnected');
        if (status !== 401) return callbacks.onLinkState('reconnecting');
        // Compares the id before and after clearing: if B was refused and A is left, the listener
        // goes on with A. If it is A both times, no other id is left to try and the session is
        // invalid.
        const { sessionId } = connParams();
        clearRefreshedSessionId();
        // The login's own id may still hold.
        if (connParams().sessionId !== sessionId) return callbacks.onLinkState('reconnecting');
        leave('invalid');
        callbacks.onSessionInvalid();
      },
      onEvent: ({ name, data }: ServerEvent) => {
        const event = parse(data);
        if (name === 'superseded') {
          leave('superseded');
          callbacks.onSuperseded();
        } else if (name === 'session_invalid') {
          leave('invalid');
          callbacks.onSessionInvalid();
        } else if (name === 'session_refreshed') {
          applyRefreshedSessionId(event.sessionId);
          callbacks.onSessionRefreshed();
        } else if (Object.hasOwn(HANDLERS, name)) {
          callbacks[HANDLERS[name as keyof typeof HANDLERS]](event);
        }
      },
    });
  }

  /** The newest message that the window has; what comes later is read after a break. */
  markMessageAt(ms: number) {
    // Taken as given, without comparing, so the caller must pass the newest time.
    this.since = ms;
  }

  stop() {
    this.end();
    // An empty function again, so a second stop doesn't end the same stream twice.
    this.end = () => {};
  }
}
