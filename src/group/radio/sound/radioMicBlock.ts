/** What the two ends of the microphone's processor share. */

export const RADIO_MIC_PROCESSOR = 'radio-mic';
/** Samples. */
export const RADIO_MIC_BLOCK = 2048;
