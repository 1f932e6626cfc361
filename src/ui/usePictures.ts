import { ref } from 'vue'

/** Pictures of a page that open in the `ImageViewer`. One that was missing gets another chance when it is tapped. */
export function usePictures(images: () => string[]) {
  /** The place of the one that is open. */
  const shown = ref<number | null>(null)
  const missing = ref(new Set<string>())

  function view(image: string) {
    missing.value.delete(image)
    shown.value = images().indexOf(image)
  }

  return { shown, missing, view }
}
