/** The panel only logs failures, since the operations show their own. `work.catch(logFailure('退出语音失败:'))` */
export const logFailure = (text: string) => (error: unknown) => console.error('[VoiceControlPanel]', text, error);
