package org.libsdl.app;

import android.app.Activity;
import android.media.AudioFormat;
import android.media.AudioRecord;
import android.media.MediaRecorder;
import android.media.audiofx.AcousticEchoCanceler;

/**
 * Leaves out of a recording what the phone itself plays: without earphones, players would send their friends' voices back to them. It takes
 * the place of SDL's own recorder, because most phones cancel echoes only for VOICE_COMMUNICATION. It stands in SDL's package because what
 * it replaces isn't public. The native half is engine/audio/Microphone.cpp.
 */
final class ZuvoMicrophone extends AudioRecord {
    private static final int CHANNELS = AudioFormat.CHANNEL_IN_MONO, SAMPLES = AudioFormat.ENCODING_PCM_FLOAT;

    private final AcousticEchoCanceler canceller = AcousticEchoCanceler.create(getAudioSessionId());

    private ZuvoMicrophone(int rate) {
        super(MediaRecorder.AudioSource.VOICE_COMMUNICATION, rate, CHANNELS, SAMPLES, 2 * getMinBufferSize(rate, CHANNELS, SAMPLES));
    }

    /** Comes before SDL opens the microphone: SDL makes a recorder only where it finds none, and releases either in the end. */
    static void prepare(Activity activity, String rate) {
        if (!AcousticEchoCanceler.isAvailable()) {
            return;
        }
        ZuvoMicrophone microphone = new ZuvoMicrophone(Integer.parseInt(rate));
        if (microphone.canceller != null) {
            microphone.canceller.setEnabled(true);
            microphone.startRecording();
        }
        if (microphone.getRecordingState() == RECORDSTATE_RECORDING) {
            SDLAudioManager.mAudioRecord = microphone;
        } else {
            microphone.release();
        }
    }

    @Override
    public void release() {
        if (canceller != null) {
            canceller.release();
        }
        super.release();
    }
}
