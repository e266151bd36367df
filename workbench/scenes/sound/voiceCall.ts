/*
 * Puts a voice call on window, where a script driving the page can reach it, and then enters the
 * party whose code is given.
 */
import type { Scene } from '../../scene';
import { VoiceCall } from '../../sound/VoiceCall';

declare global {
  interface Window {
    /** On the page of the scene `voiceCall`. */
    call: VoiceCall;
  }
}

export default {
  about:
    'The voice chat of a party without the game, as window.call: token of an account, code of another page’s party',
  async show(params) {
    // Stored before entering, so the call can already be reached while enter is pending.
    window.call = new VoiceCall(params.text('token', ''));
    return window.call.enter(params.text('code', ''));
  },
} satisfies Scene;
