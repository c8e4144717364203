import type { Recorder } from './recorder';

let recording: { recorder: MediaRecorder; name: string } | undefined;

export const recorder: Recorder = {
  async start(name) {
    const microphone = await navigator.mediaDevices.getUserMedia({ audio: true });
    const started = new MediaRecorder(microphone, { mimeType: 'audio/mp4', audioBitsPerSecond: 128_000 });
    started.start();
    recording = { recorder: started, name: `${name}.mp4` };
  },
  stop() {
    return new Promise((resolve, reject) => {
      if (!recording) {
        reject(new Error('Nothing is being recorded'));
        return;
      }
      const { recorder: stopped, name } = recording;
      recording = undefined;
      stopped.ondataavailable = ({ data }) =>
        resolve({ uri: URL.createObjectURL(data), name, type: 'audio/mp4', size: data.size });
      stopped.stop();
      for (const track of stopped.stream.getTracks()) {
        track.stop();
      }
    });
  },
};
